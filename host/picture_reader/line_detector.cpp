#include "line_detector.h"
#include "native/onnx_library.h"
#include <QCoreApplication>
#include <QPolygonF>
#include <QTransform>
#include <map>

constexpr int longestSide = 960;  // input size of the network

static QString beside(const char *file) {
    return QCoreApplication::applicationDirPath() + '/' + file;
}

TextLineDetector::TextLineDetector()
    : runtime_(onnxLibrary()), network_(runtime_, beside("text_lines.onnx"), 2) {}

/// Returns the probability for each pixel to belong to the core of a text line.
OrtFloatTensor TextLineDetector::infer(const QImage &picture) const {
    constexpr float mean[] = {0.485f, 0.456f, 0.406f}, deviation[] = {0.229f, 0.224f, 0.225f};
    std::vector<float> colours(3 * size_t(picture.width()) * size_t(picture.height()));
    auto colour = colours.begin();
    for (int c = 0; c < 3; ++c) {  // BGR
        for (int y = 0; y < picture.height(); ++y) {
            const auto *row = reinterpret_cast<const QRgb *>(picture.constScanLine(y));
            for (int x = 0; x < picture.width(); ++x)
                *colour++ = (float((row[x] >> 8 * c) & 0xFF) / 255 - mean[c]) / deviation[c];
        }
    }
    return network_.run(
        {{"x", {1, 3, picture.height(), picture.width()}, std::move(colours)}}, "sigmoid_0.tmp_0");
}

/// Scales the image for the network. Only its shorter side counts, since the text of a long image,
/// such as a whole web page, would become too small. In a flat one, such as the plate of a name,
/// short words are only found if they are large.
static QImage scaled(const QImage &picture) {
    constexpr double flat = 128, most = 2.5;
    const auto [shorter, longer] = std::minmax({picture.width(), picture.height()});
    const double scale = std::min(
        std::clamp(flat / shorter, 1.0, most), double(longestSide) / std::min(longer, 2 * shorter));
    const auto side = [&](int length) {
        return std::max(32, int(std::lround(length * scale / 32)) * 32);
    };
    return picture.scaled(side(picture.width()), side(picture.height()), Qt::IgnoreAspectRatio,
        Qt::SmoothTransformation);
}

/// Processes a long image in overlapping pieces.
OrtFloatTensor TextLineDetector::inferTiled(
    const QImage &picture, const std::function<bool()> &isOver) const {
    constexpr int shared = 128;  // overlap, so that each line is complete in one piece
    const qint64 width = picture.width(), height = picture.height();
    if (std::max(width, height) <= longestSide) return infer(picture);
    OrtFloatTensor likely{{1, 1, height, width}, std::vector<float>(size_t(width * height))};
    for (int top = 0; top == 0 || top + shared < height; top += longestSide - shared) {
        for (int left = 0; left == 0 || left + shared < width; left += longestSide - shared) {
            if (isOver()) return likely;
            const QRect piece = QRect(left, top, longestSide, longestSide) & picture.rect();
            const OrtFloatTensor seen = infer(picture.copy(piece));
            for (qint64 y = 0; y < piece.height(); ++y) {
                const auto row = likely.data.begin() + (top + y) * width + left;
                std::transform(row, row + piece.width(), seen.data.begin() + y * piece.width(), row,
                    [](float a, float b) { return std::max(a, b); });
            }
        }
    }
    return likely;
}

namespace {

/// A connected component of the probability map.
struct Blob {
    std::vector<QPoint> points;
    float likely = 0;  // sum of the probabilities
};

/// Removes and returns the component that contains this pixel.
Blob takeBlob(OrtFloatTensor &map, QPoint first) {
    const qint64 width = map.shape[3];
    const QRect area(0, 0, int(width), int(map.shape[2]));
    Blob blob;
    const auto take = [&](QPoint point) {
        if (!area.contains(point)) return;
        float &likely = map.data[size_t(point.y() * width + point.x())];
        if (likely <= 0.3f) return;
        blob.points.push_back(point);
        blob.likely += std::exchange(likely, 0);
    };
    take(first);
    for (size_t i = 0; i < blob.points.size(); ++i)
        for (int y = -1; y <= 1; ++y)
            for (int x = -1; x <= 1; ++x) take(blob.points[i] + QPoint(x, y));
    return blob;
}

/// The end points of all rows, which have the same bounding box as the component.
QPolygonF outline(const std::vector<QPoint> &blob) {
    std::map<int, std::pair<int, int>> rows;
    for (const QPoint &point : blob) {
        const auto row = rows.try_emplace(point.y(), point.x(), point.x()).first;
        row->second = {
            std::min(row->second.first, point.x()), std::max(row->second.second, point.x())};
    }
    QPolygonF corners;
    for (const auto &[y, ends] : rows)
        for (const int bottom : {0, 1})
            corners << QPointF(ends.first, y + bottom) << QPointF(ends.second + 1, y + bottom);
    return corners;
}

LineBox boxAround(const QPolygonF &corners, double angle) {
    const QTransform turned = QTransform().rotateRadians(angle);
    const QRectF box = turned.inverted().map(corners).boundingRect();
    return {.middle = turned.map(box.center()),
        .length = box.width(),
        .height = box.height(),
        .angle = angle};
}

/// Converts a component, the core of a line, to its box: the smallest rotated rectangle, with a
/// margin.
LineBox lineAround(const std::vector<QPoint> &blob) {
    const QPolygonF corners = outline(blob);
    LineBox line{};
    double least = INFINITY;
    for (int degrees = -44; degrees <= 45; ++degrees) {
        const LineBox turned = boxAround(corners, degrees * M_PI / 180);
        // penalizes rotation, since characters of different size look rotated
        const double area = turned.length * turned.height * (1 + std::abs(degrees) / 100.0);
        if (area >= least) continue;
        least = area;
        line = turned;
    }
    const double rim = 1.6 * line.length * line.height / (line.length + line.height);
    line.length += rim;
    line.height += rim;
    return line.height > 1.5 * line.length ? line.asColumn() : line;
}

}  // namespace

std::vector<LineBox> TextLineDetector::find(
    const QImage &picture, const std::function<bool()> &isOver) const {
    OrtFloatTensor map = inferTiled(scaled(picture), isOver);
    const int width = int(map.shape[3]), height = int(map.shape[2]);
    const double scaleX = double(picture.width()) / width,
                 scaleY = double(picture.height()) / height;
    std::vector<LineBox> lines;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const Blob blob = takeBlob(map, {x, y});
            if (blob.points.size() < 12 || blob.likely < 0.5f * float(blob.points.size())) continue;
            LineBox line = lineAround(blob.points);
            line.middle = {line.middle.x() * scaleX, line.middle.y() * scaleY};
            line.length *= line.column ? scaleY : scaleX;
            line.height *= line.column ? scaleX : scaleY;
            lines.push_back(line);
        }
    }
    return lines;
}

std::vector<LineBox> TextLineDetector::findCloser(
    const QImage &picture, const LineBox &part, const std::function<bool()> &isOver) const {
    const double letter = part.height, rim = 0.75 * letter;
    const QRect area = part.area().adjusted(0, -rim, 0, rim).toRect() & picture.rect();
    if (area.width() < letter || area.height() < letter) return {};
    const QImage closer = picture.copy(area).scaledToHeight(160, Qt::SmoothTransformation);
    const double scale = double(area.height()) / closer.height();
    std::vector<LineBox> lines = find(closer, isOver);
    for (LineBox &line : lines) {
        line.middle = line.middle * scale + area.topLeft();
        line.length *= scale;
        line.height *= scale;
    }
    std::erase_if(lines, [&](const LineBox &line) {
        const bool isWord = !line.column && line.length > 1.5 * letter;  // and no sign such as ⇔
        return !isWord || std::abs(part.from(line.middle).y()) > 0.7 * letter;
    });
    return lines;
}
