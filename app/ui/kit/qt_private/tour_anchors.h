#pragma once
#include <QHash>
#include <QPointer>
#include <QQuickItem>

class QQuickFlickable;

/// Where the things are that a tour points at. Each running instance of the application has its
/// own.
class TourAnchors : public QObject {
public:
    /// From now on the identifier means this item, whatever it meant before.
    void registerItem(const QString &identifier, QQuickItem *item) { items_[identifier] = item; }
    /// Does nothing when another item has taken the identifier over.
    void unregisterItem(const QString &identifier, QQuickItem *item);

    /// What can be seen of an item, in the window. Nothing when it is out of sight.
    std::optional<QRectF> rectOf(const QString &identifier) const;
    /// The same, but nothing when it has to be scrolled to be seen from top to bottom.
    std::optional<QRectF> fullyVisibleRectOf(const QString &identifier) const;
    /// Scrolls to an item that isn't in sight as a whole, and tells where it is then.
    std::optional<QRectF> reveal(const QString &identifier);
    /// Scrolls back to where the learner was before.
    void restore();

private:
    std::optional<QRectF> boxOf(const QString &identifier) const;
    QHash<QString, QQuickItem *> items_;
    std::vector<std::pair<QPointer<QQuickFlickable>, qreal>> before_;
};

/// Makes an item one that tours can point at: `TourAnchor.identifier: "words.add"`.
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
