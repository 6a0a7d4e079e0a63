#pragma once
#include <QHash>
#include <QPointer>
#include <QQuickItem>

class QQuickFlickable;

/// The items that tours point at, by identifier.
class TourAnchors : public QObject {
public:
    /// Replaces a previous item with the same identifier.
    void registerItem(const QString &identifier, QQuickItem *item) { items_[identifier] = item; }
    /// Does nothing if another item has replaced this one.
    void unregisterItem(const QString &identifier, QQuickItem *item);

    /// The visible rectangle of an item in window coordinates, or nothing if it is outside of the
    /// view.
    std::optional<QRectF> rectOf(const QString &identifier) const;
    /// Like `rectOf`, but nothing unless the whole height is visible.
    std::optional<QRectF> fullyVisibleRectOf(const QString &identifier) const;
    /// Scrolls an item into view and returns its rectangle.
    std::optional<QRectF> reveal(const QString &identifier);
    /// Restores the scroll positions from before `reveal`.
    void restore();

private:
    std::optional<QRectF> boxOf(const QString &identifier) const;
    QHash<QString, QQuickItem *> items_;
    std::vector<std::pair<QPointer<QQuickFlickable>, qreal>> before_;
};

/// Attached property that registers an item for tours: `TourAnchor.identifier: "words.add"`.
class TourAnchor : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("attach it to an item")
    QML_ATTACHED(TourAnchor)
    Q_PROPERTY(
        QString identifier READ identifier WRITE setIdentifier NOTIFY identifierChanged FINAL)
public:
    explicit TourAnchor(QObject *item);
    ~TourAnchor() override { setIdentifier({}); }
    static TourAnchor *qmlAttachedProperties(QObject *item) { return new TourAnchor(item); }

    QString identifier() const { return identifier_; }
    void setIdentifier(const QString &identifier);

signals:
    void identifierChanged();

private:
    const QPointer<TourAnchors> anchors_;
    QString identifier_;
};
