#include "blurred_shape.h"
#include <cmath>
#include <numeric>

namespace {
struct Shade {
    int width, height;
    std::vector<float> values;
};

/// The kernel of a Gaussian blur.
std::vector<float> gaussianKernel(int reach) {
    std::vector<float> weight(2 * reach + 1);
    const float sigma = reach / 2.f;
    for (int i = -reach; i <= reach; ++i)
        weight[i + reach] = std::exp(-i * i / (2 * sigma * sigma));
    const float sum = std::accumulate(weight.begin(), weight.end(), 0.f);
    for (float &each : weight) each /= sum;
    return weight;
}

/// Blurs the rows and transposes the image, so that a second call blurs the columns.
Shade blurRows(const Shade &from, const std::vector<float> &weight) {
    const int reach = int(weight.size()) / 2, width = from.width, height = from.height;
    Shade to{height, width, std::vector<float>(from.values.size())};
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            float sum = 0;
            for (int i = std::max(-reach, -x); i <= std::min(reach, width - 1 - x); ++i)
                sum += weight[i + reach] * from.values[y * width + x + i];
            to.values[x * height + y] = sum;
        }
    return to;
}
}  // namespace

QImage blurred(const QImage &shape, int reach, const QColor &colour) {
    Shade shade{shape.width(), shape.height(), {}};
    for (int y = 0; y < shade.height; ++y)
        shade.values.insert(
            shade.values.end(), shape.constScanLine(y), shape.constScanLine(y) + shade.width);
    const auto weight = gaussianKernel(reach);
    shade = blurRows(blurRows(shade, weight), weight);

    QImage image(shape.size(), QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < shade.height; ++y)
        for (int x = 0; x < shade.width; ++x) {
            const int alpha = int(std::lround(shade.values[y * shade.width + x] * colour.alphaF()));
            reinterpret_cast<QRgb *>(image.scanLine(y))[x] =
                qPremultiply(qRgba(colour.red(), colour.green(), colour.blue(), alpha));
        }
    return image;
}
