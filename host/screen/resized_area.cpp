#include "resized_area.h"
#include <limits>

void ResizedArea::choose(const QRect &chosen, QSize original) {
    if (chosen == chosen_ && original == original_) return;
    *this = {};
    chosen_ = chosen;
    original_ = size_ = original;
}

QRect ResizedArea::placeIn(QSize window) const {
    const QRect whole({}, window), place = placeIn(window, layout_) & whole;
    return place.isEmpty() ? placeIn(window, {Layout::Stretched}) & whole : place;
}

QRect ResizedArea::placeIn(QSize window, const Layout &layout) const {
    double across = double(window.width()) / original_.width(),
           down = double(window.height()) / original_.height();
    if (layout.scale == Layout::Fitted) across = down = std::min(across, down);
    if (layout.scale == Layout::Kept) across = down = 1;
    const double left = layout.x * (window.width() - across * original_.width()),
                 top = layout.y * (window.height() - down * original_.height());
    return {qRound(left + chosen_.x() * across), qRound(top + chosen_.y() * down),
        qRound(chosen_.width() * across), qRound(chosen_.height() * down)};
}

static QImage reduced(const QImage &picture, QSize size) {
    return picture.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation)
        .convertToFormat(QImage::Format_Grayscale8);
}

/// The mean difference of the pixels.
static double differenceOf(const QImage &a, const QImage &b) {
    double sum = 0;
    for (int y = 0; y < a.height(); ++y)
        for (int x = 0; x < a.width(); ++x)
            sum += std::abs(a.constScanLine(y)[x] - b.constScanLine(y)[x]);
    return sum / a.width() / a.height();
}

static bool isPlain(const QImage &picture, const QRegion &part) {
    const QRgb first = picture.pixel(part.begin()->topLeft());
    for (const QRect &rect : part)
        for (int y = rect.top(); y <= rect.bottom(); ++y)
            for (int x = rect.left(); x <= rect.right(); ++x)
                if (picture.pixel(x, y) != first) return false;
    return true;
}

/// Whether there are bars around the content, which has the shape of the original window.
static bool hasBars(const QImage &window, QSize original) {
    const int blurred = 2;
    QRect content({}, original.scaled(window.size(), Qt::KeepAspectRatio));
    content.moveCenter(window.rect().center());
    const QRect inside = content.adjusted(blurred, blurred, -blurred, -blurred);
    const QRegion bars =
        QRegion(window.rect()) - content.adjusted(-blurred, -blurred, blurred, blurred);
    return !bars.isEmpty() && isPlain(window, bars) &&
        !isPlain(window, QRegion(inside) - inside.adjusted(1, 1, -1, -1));
}

/// Keeps the layout in doubt, as when the game shows another line meanwhile.
void ResizedArea::follow(const QImage &window) {
    const int enough = 4;
    looks_ = (std::exchange(size_, window.size()) == window.size() ? looks_ : enough) - 1;
    if (hasBars(window, original_)) layout_ = {Layout::Fitted};
    if (picture_.isNull()) return;
    const QImage before = reduced(picture_, (picture_.size() / 2).expandedTo({1, 1}));
    const QImage empty = reduced(before, {1, 1}).scaled(before.size());
    const auto differenceIn = [&](const Layout &layout) {
        const QRect place = placeIn(window.size(), layout);
        return place.isEmpty() || !window.rect().contains(place)
            ? std::numeric_limits<double>::infinity()
            : differenceOf(before, reduced(window.copy(place), before.size()));
    };
    double least = std::min(differenceIn(layout_) / 2, differenceOf(before, empty) / 3);
    const auto compare = [&](const Layout &layout) {
        const double difference = differenceIn(layout);
        if (difference < least) layout_ = layout, least = difference;
    };
    compare({Layout::Stretched});
    compare({Layout::Fitted});
    for (const double x : {0., 0.5, 1.})
        for (const double y : {0., 0.5, 1.}) compare({Layout::Kept, x, y});
}

/// A part of an area, of which the rest lies outside of the window, can't be compared.
void ResizedArea::remember(const QImage &picture) {
    if (looks_ > 0) return;
    picture_ = picture.size() == placeIn(size_, layout_).size() ? picture : QImage();
}
