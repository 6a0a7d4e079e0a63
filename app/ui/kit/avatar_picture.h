#pragma once
#include <QPointer>
#include <QQuickPaintedItem>
#include "learner_pictures.h"

/// A learner's picture, cut to a circle. Until it is there, nothing is drawn.
class AvatarPicture : public QQuickPaintedItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString address READ address WRITE setAddress NOTIFY changed FINAL)
    Q_PROPERTY(bool there READ there NOTIFY changed FINAL)
public:
    QString address() const { return address_; }
    void setAddress(const QString &address);
    bool there() const { return !image_.isNull(); }
    void paint(QPainter *painter) override;

    /// The first letter of a name, as a reader sees it: an emoji is one, however many parts it has.
    Q_INVOKABLE static QString initialOf(const QString &name);

signals:
    void changed();
    /// It is there, and had to be waited for.
    void arrived();

private:
    Task<> fetch(Run);
    void show(const QImage &image);

    QString address_;
    QImage image_;
    Latest fetches_;
};
