/*
 * Holds an image for QML and paints it with rounded corners. New images go through `show`, which
 * repaints and then emits `changed`, also for `there`, which follows from the image.
 */
#pragma once
#include <QImage>
#include <QQuickPaintedItem>

/// An image with rounded corners. Invisible while it is null.
class RoundPicture : public QQuickPaintedItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariant image READ image WRITE setImage NOTIFY changed FINAL)
    Q_PROPERTY(bool there READ there NOTIFY changed FINAL)
    Q_PROPERTY(qreal radius MEMBER radius_ NOTIFY changed FINAL)
public:
    QVariant image() const { return image_; }
    // A value that holds no image becomes a null one, which clears the picture.
    void setImage(const QVariant &image) { show(image.value<QImage>()); }
    bool there() const { return !image_.isNull(); }
    void show(const QImage &image);
    void paint(QPainter *painter) override;

signals:
    void changed();

private:
    QImage image_;
    qreal radius_ = 0;
};
