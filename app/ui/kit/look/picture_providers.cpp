#include "picture_providers.h"
#include "blurred_shape.h"
#include <QFile>
#include <QPainter>
#include <QSvgRenderer>
#include <QUrlQuery>

QImage DrawingProvider::requestImage(const QString &id, QSize *size, const QSize &wanted) {
    const auto mark = id.indexOf('?');
    const QUrlQuery look(mark < 0 ? QString() : id.mid(mark + 1));
    const QColor ink('#' + look.queryItemValue("ink"));

    QFile file(":/" + id.left(mark) + ".svg");
    if (!file.open(QIODevice::ReadOnly)) {
        qWarning("There is no image %s", qPrintable(id));
        return {};
    }
    QByteArray svg = file.readAll();
    svg.replace("currentColor", ink.name().toLatin1());
    svg.replace(
        "stroke-width=\"2\"", "stroke-width=\"" + look.queryItemValue("stroke").toLatin1() + '"');
    QSvgRenderer drawing(svg);

    *size = wanted.isEmpty() ? drawing.defaultSize() : wanted;
    QImage image(*size, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    if (ink.isValid()) painter.setOpacity(ink.alphaF());
    drawing.render(&painter);
    return image;
}

QImage ShadowProvider::requestImage(const QString &id, QSize *size, const QSize &) {
    const auto parts = id.split('/');
    const double radius = parts.value(0).toDouble(), opacity = parts.value(2).toDouble();
    const int reach = std::max(1, parts.value(1).toInt());
    const int side = 2 * (int(std::ceil(radius)) + 2 * reach) + 1;
    *size = QSize(side, side);

    QImage box(*size, QImage::Format_Grayscale8);
    box.fill(0);
    QPainter painter(&box);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Qt::white);
    painter.drawRoundedRect(box.rect().adjusted(reach, reach, -reach, -reach), radius, radius);
    painter.end();

    return blurred(box, reach, QColor::fromRgbF(0, 0, 0, opacity));
}
