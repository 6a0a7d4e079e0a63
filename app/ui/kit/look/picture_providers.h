#pragma once
#include <QQuickImageProvider>

/// Renders SVG drawings at their display size:
/// image://drawing/<folder>/<name>?ink=<rrggbb>&stroke=<width>
/// `ink` and `stroke` replace the colour and line width of icons.
class DrawingProvider : public QQuickImageProvider {
public:
    DrawingProvider() : QQuickImageProvider(Image) {}
    QImage requestImage(const QString &id, QSize *size, const QSize &wanted) override;
};

/// The shadow of a rounded rectangle, as a border image: image://shadow/<radius>/<blur>/<opacity>
class ShadowProvider : public QQuickImageProvider {
public:
    ShadowProvider() : QQuickImageProvider(Image) {}
    QImage requestImage(const QString &id, QSize *size, const QSize &wanted) override;
};
