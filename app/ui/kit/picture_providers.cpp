/*
 * Paints pictures whose whole look is written in the requested id. One provider recolours an SVG
 * drawing from the resources, the other paints a white rounded square, blurs it and takes its
 * brightness as the opacity of a black shadow. Both report the size of the result through `size`.
 */
#include "picture_providers.h"
#include <QFile>
#include <QPainter>
#include <QSvgRenderer>
#include <QUrlQuery>
#include <cmath>
#include <numeric>

QImage DrawingProvider::requestImage(const QString &id, QSize *size, const QSize &wanted) {
    const auto mark = id.indexOf('?');
    const QUrlQuery look(mark < 0 ? QString() : id.mid(mark + 1));
    const QColor ink('#' + look.queryItemValue("ink"));

    // Without a question mark, `mark` is -1, and `left(-1)` gives the whole id.
    QFile file(":/" + id.left(mark) + ".svg");
    if (!file.open(QIODevice::ReadOnly)) {
        qWarning("There is no drawing %s", qPrintable(id));
        return {};
    }
    QByteArray svg = file.readAll();
    // `name()` leaves out the alpha, which the painter's opacity brings back below: "80ff0000"
    // draws in #ff0000 at about half opacity.
    svg.replace("currentColor", ink.name().toLatin1());
    svg.replace("stroke-width=\"2\"", "stroke-width=\"" + look.queryItemValue("stroke").toLatin1() + '"');
    QSvgRenderer drawing(svg);

    *size = wanted.isEmpty() ? drawing.defaultSize() : wanted;
    QImage image(*size, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    if (ink.isValid()) painter.setOpacity(ink.alphaF());
    drawing.render(&painter);
    return image;
}

namespace {
/// How much a pixel takes over from those beside it: a bell curve.
std::vector<float> bell(int reach) {
    // A reach of 2 gives sigma 1 and the weights 0.05, 0.24, 0.40, 0.24 and 0.05. Their sum is 1,
    // so that an even area keeps its brightness. The reach must be at least 1, or sigma would be
    // 0.
    std::vector<float> weight(2 * reach + 1);
    const float sigma = reach / 2.f;
    for (int i = -reach; i <= reach; ++i) weight[i + reach] = std::exp(-i * i / (2 * sigma * sigma));
    const float sum = std::accumulate(weight.begin(), weight.end(), 0.f);
    for (float &each : weight) each /= sum;
    return weight;
}

/// Blurs the rows of a square picture and turns it on its side, so that a second call blurs the columns.
std::vector<float> blurRows(const std::vector<float> &from, int side, const std::vector<float> &weight) {
    const int reach = int(weight.size()) / 2;
    std::vector<float> to(from.size());
    // The result for column x of row y goes to row x, column y. Pixels beyond the edge count as
    // black.
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x)
            for (int i = std::max(-reach, -x); i <= std::min(reach, side - 1 - x); ++i) to[x * side + y] += weight[i + reach] * from[y * side + x + i];
    return to;
}
}

QImage ShadowProvider::requestImage(const QString &id, QSize *size, const QSize &) {
    const auto parts = id.split('/');
    const double radius = parts.value(0).toDouble(), opacity = parts.value(2).toDouble();
    const int reach = std::max(1, parts.value(1).toInt());
    // Radius 12 and reach 8 give 2 * (12 + 16) + 1 = 57 pixels: a square of 41 with a margin of 8
    // for the blur. The pixel in the middle is just far enough from the corners that their
    // rounding doesn't reach it.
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

    std::vector<float> shade;
    // Goes row by row, since QImage pads its rows to multiples of four bytes: 57 pixels take 60.
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) shade.push_back(box.constScanLine(y)[x]);
    const auto weight = bell(reach);
    shade = blurRows(blurRows(shade, side, weight), side, weight);

    QImage image(*size, QImage::Format_ARGB32_Premultiplied);
    // Black needs no premultiplying, as its colours stay 0 at any alpha. The opacity must lie
    // between 0 and 1, since `qRgba` keeps just eight bits of the alpha.
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) reinterpret_cast<QRgb *>(image.scanLine(y))[x] = qRgba(0, 0, 0, int(std::lround(shade[y * side + x] * opacity)));
    return image;
}
