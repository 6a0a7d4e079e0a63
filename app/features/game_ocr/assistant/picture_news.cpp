/*
 * Decides whether a picture of the text area is worth asking about, by comparing it with the one
 * just before and the one last asked about.
 */
#include "picture_news.h"
#include <algorithm>
#include <span>

static std::span<const QRgb> row(const QImage &picture, int y) { return {reinterpret_cast<const QRgb *>(picture.constScanLine(y)), size_t(picture.width())}; }

/// The frame around all that differs.
static QRect changeBetween(const QImage &a, const QImage &b) {
    QRect change;
    for (int y = 0; y < a.height(); ++y) {
        const auto one = row(a, y), other = row(b, y);
        const auto left = std::ranges::mismatch(one, other).in1 - one.begin();
        if (left == a.width()) continue;
        const auto right = std::mismatch(one.rbegin(), one.rend(), other.rbegin()).first.base() - one.begin();
        change |= QRect(int(left), y, int(right - left), 1);
    }
    return change;
}

bool hardlyDiffer(const QImage &a, const QImage &b) {
    // `row` reads each pixel as 32 bits, so other depths must stop here.
    if (a.size() != b.size() || a.format() != b.format() || a.depth() != 32) return false;
    const QSize change = changeBetween(a, b).size();
    const auto [shorter, longer] = std::minmax({change.width(), change.height()});
    // In an area of 1200 x 100, a change of 30 x 40 passes (80 <= 90 and 48,000 <= 120,000), while
    // 80 x 40 is too long.
    return longer * 2 <= shorter * 3 && shorter * longer * 40 <= a.width() * a.height();  // even two letters are longer than high
}

bool PictureNews::isNew(const QImage &picture) {
    const int longerThanSigns = 4;
    rests_ = picture == before_ ? rests_ + 1 : 0;
    const bool isStill = hardlyDiffer(picture, std::exchange(before_, picture));
    // A small change must stay identical for four further pictures.
    if (!isStill || picture == known_ || (hardlyDiffer(picture, known_) && rests_ < longerThanSigns)) return false;
    know(picture);
    return true;
}
