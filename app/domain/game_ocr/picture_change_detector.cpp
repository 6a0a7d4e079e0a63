/*
 * Tells when a picture has something new to read, from the bounding box of the differing pixels.
 * Each picture is compared with the one before, to see whether it rests, and with the known one,
 * to see whether it is news.
 */
#include "picture_change_detector.h"
#include <algorithm>
#include <span>

enum class Change { None, Letter, Text };

static std::span<const QRgb> row(const QImage &picture, int y) {
    return {reinterpret_cast<const QRgb *>(picture.constScanLine(y)), size_t(picture.width())};
}

static Change changeBetween(const QImage &a, const QImage &b) {
    // Rows are read as 32-bit pixels below, so any other depth must leave here.
    if (a.size() != b.size() || a.format() != b.format() || a.depth() != 32) return Change::Text;
    if (a.cacheKey() == b.cacheKey()) return Change::None;
    QRect frame;  // bounding box of all differences
    for (int y = 0; y < a.height(); ++y) {
        const auto one = row(a, y), other = row(b, y);
        const auto left = std::ranges::mismatch(one, other).in1 - one.begin();
        if (left == a.width()) continue;
        const auto right =
            std::mismatch(one.rbegin(), one.rend(), other.rbegin()).first.base() - one.begin();
        frame |= QRect(int(left), y, int(right - left), 1);
    }
    if (frame.isEmpty()) return Change::None;
    const auto [shorter, longer] = std::minmax({frame.width(), frame.height()});
    const int size = shorter * longer;
    // In 800×200, up to 4000 pixels are small: 30×30 is a letter, 60×30 is text, 40×10 passes as
    // flat.
    const bool isSmall = size * 40 <= a.width() * a.height();
    // two characters would be wider than high, and larger than a flat sign
    return isSmall && (longer * 2 <= shorter * 3 || size <= 400) ? Change::Letter : Change::Text;
}

bool isNearlySame(const QImage &a, const QImage &b) { return changeBetween(a, b) != Change::Text; }

bool PictureChangeDetector::isNew(const QImage &picture) {
    const int longerThanSigns = 4;
    const Change lately = changeBetween(picture, std::exchange(before_, picture)),
                 since = changeBetween(picture, known_);
    still_ = lately == Change::None ? still_ + 1 : 0;
    // A text-sized difference from the known picture counts at once; a letter-sized one needs four
    // repeats without any change.
    if (lately == Change::Text || since == Change::None ||
        (since == Change::Letter && still_ < longerThanSigns))
        return false;
    know(picture);
    return true;
}
