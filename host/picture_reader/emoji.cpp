#include "emoji.h"
#include "line_strip.h"
#include "pixels.h"
#include <algorithm>

namespace {

constexpr int letter = 32, height = 3 * letter / 2;  // of the strip, with a rim for larger emoji

/// What is drawn on a strip.
struct Ink {
    std::vector<bool> text, others;
};

/// The pixels of a strip that have the full colour of the letters, and those that have neither the
/// colour of the background nor that of the letters, whose strokes may merge on a photo, but into a
/// paler one. The commonest strong colour may be that of emoji instead, if the row is short or has
/// others.
Ink inkOf(const std::vector<Colour> &strip, bool isShort) {
    constexpr float different = 64;
    const Colour ground = commonest(strip);
    const auto plain = std::ranges::count_if(
        strip, [&](const Colour &colour) { return difference(colour, ground) < 16; });
    const std::vector<bool> none(strip.size());
    const double leastPlain = isShort ? 0.33 : 0.5;  // a single emoji fills much of its row
    if (double(plain) < leastPlain * double(strip.size())) return {none, none};  // a photo
    std::vector<Colour> others = strip;
    std::erase_if(
        others, [&](const Colour &colour) { return difference(colour, ground) < different; });
    if (others.empty()) return {none, none};
    const Colour text = commonest(others);
    const auto isOther = [&](const Colour &colour) {
        return difference(colour, ground) + difference(colour, text) >=
            difference(ground, text) + different;
    };
    const bool isStrong = std::ranges::max(text) - std::ranges::min(text) > different,
               mayBeEmoji = isStrong &&
        (isShort || 8 * std::ranges::count_if(others, isOther) > std::ssize(others));
    std::vector<float> contrasts;
    for (const Colour &colour : others) contrasts.push_back(difference(colour, ground));
    const float full = 0.75f * percentile(contrasts, 0.9);
    Ink ink;
    for (const Colour &colour : strip) {
        const float toGround = difference(colour, ground);
        const bool isText = difference(colour, text) < toGround / 2;
        ink.text.push_back(isText && toGround >= full);
        ink.others.push_back(toGround >= different && (isOther(colour) || (mayBeEmoji && isText)));
    }
    return ink;
}

/// What stands between columns without ink.
struct Blob {
    int from, to;
    int solid = 0;  // side of the largest square of ink
    bool isAtTop = false, isAtBottom = false;
};

std::vector<Blob> blobsIn(const std::vector<bool> &ink) {
    const int width = int(ink.size()) / height;
    std::vector<Blob> blobs;
    std::vector<int> before(height + 1), sides(height + 1);  // of the squares that end there
    for (int x = 0; x < width; ++x) {
        for (int y = 0; y < height; ++y)
            sides[y + 1] =
                ink[y * width + x] ? 1 + std::min({before[y], before[y + 1], sides[y]}) : 0;
        const int solid = std::ranges::max(sides);
        if (solid && (blobs.empty() || blobs.back().to < x)) blobs.push_back({x, x});
        if (solid) {
            Blob &blob = blobs.back();
            blob.to = x + 1;
            blob.solid = std::max(blob.solid, solid);
            blob.isAtTop |= sides[1] > 0;
            blob.isAtBottom |= sides[height] > 0;
        }
        std::swap(before, sides);
    }
    return blobs;
}

/// No stroke of a letter is as thick. What reaches from edge to edge is a frame or a picture.
bool isEmoji(const Blob &blob, int thick) {
    const int width = blob.to - blob.from;
    return !(blob.isAtTop && blob.isAtBottom) && blob.solid >= thick && width < 1.7 * letter;
}

}  // namespace

std::vector<LineBox> withoutEmoji(const QImage &colours, const LineBox &row, double usual) {
    constexpr int legible = 16;  // the strokes of smaller letters merge
    LineBox around = row;
    around.height = std::max(row.height, usual);
    if (row.column || around.height < legible) return {row};
    const bool isShort = row.length < 3 * around.height;  // perhaps nothing but emoji
    const double size = around.height,
                 rim = isShort ? size / 2 : 0;  // which shows the colour of the background
    around.length += 2 * rim;
    around.height *= double(height) / letter;
    const Ink ink = inkOf(coloursOf(colours, around, height), isShort);
    const double scale = around.length * height / double(ink.text.size());
    std::vector<Blob> signs = blobsIn(ink.others), bullets = blobsIn(ink.text);
    std::erase_if(
        signs, [&](const Blob &blob) { return !isEmoji(blob, isShort ? letter / 3 : letter / 4); });
    std::erase_if(bullets, [](const Blob &blob) {
        return !isEmoji(blob, std::max(3 * letter / 8, (blob.to - blob.from) / 2 - 1));
    });
    signs.insert(signs.end(), bullets.begin(), bullets.end());
    std::ranges::sort(signs, {}, &Blob::from);
    if (signs.empty()) return {row};
    std::vector<LineBox> parts;
    double from = 0;
    const auto add = [&](double to) {
        if (to - from >= 0.4 * size) parts.push_back(row.part(from, to));
    };
    for (const Blob &blob : signs) {
        add(std::min(row.length, blob.from * scale - rim));
        from = std::max(from, blob.to * scale - rim);
    }
    add(row.length);
    return parts;
}

bool hasEmojiBetween(const QImage &colours, const QRectF &row, const QRectF &next) {
    const double gap = next.left() - row.right(), size = std::max(row.height(), next.height());
    if (gap < size / 2 || gap > 4 * size || std::min(row.height(), next.height()) < 0.75 * size ||
        std::abs(next.center().y() - row.center().y()) > size / 4)
        return false;
    const LineBox place{
        .middle = {row.right() + gap / 2, row.center().y()}, .length = gap, .height = size};
    const auto between = coloursOf(colours, place, letter);
    const Colour ground = commonest(between);
    const auto drawn = std::ranges::count_if(
        between, [&](const Colour &colour) { return difference(colour, ground) >= 32; });
    return 4 * drawn > std::ssize(between);
}
