#pragma once
#include <QQuickImageProvider>

/// Drawings of the application, rendered at the size they are shown at:
/// image://drawing/<folder>/<name>?ink=<rrggbb>&stroke=<width> `ink` and `stroke` replace the
/// colour and the line width of the line icons.
class DrawingProvider : public QQuickImageProvider {
public:
    DrawingProvider() : QQuickImageProvider(Image) {}
    QImage requestImage(const QString &id, QSize *size, const QSize &wanted) override;
};

/// The soft shadow of a rounded box, to be stretched around it:
/// image://shadow/<radius>/<blur>/<opacity>
class ShadowProvider : public QQuickImageProvider {
public:
    ShadowProvider() : QQuickImageProvider(Image) {}
    QImage requestImage(const QString &id, QSize *size, const QSize &wanted) override;
};
