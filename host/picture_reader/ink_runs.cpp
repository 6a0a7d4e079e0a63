#include "ink_runs.h"
#include <algorithm>

/// Ignores `noise` pixels.
static Runs runsOf(const std::vector<int> &ink, double noise) {
    const auto inked = [&](int pixels) { return pixels > noise; };
    Runs runs;
    for (auto from = std::ranges::find_if(ink, inked); from != ink.end();) {
        const auto to = std::find_if_not(from, ink.end(), inked);
        runs.push_back({int(from - ink.begin()), int(to - ink.begin())});
        from = std::find_if(to, ink.end(), inked);
    }
    return runs;
}

Text textIn(const QImage &grey, const LineBox &area) {
    const auto width = size_t(std::ceil(area.length)), height = size_t(std::ceil(area.height));
    const QPointF corner = area.at(-area.length / 2, -area.height / 2),
                  right = area.at(1, 0) - area.middle, down = area.at(0, 1) - area.middle;
    const auto forEach = [&](auto work) {
        for (size_t y = 0; y < height; ++y) {
            for (size_t x = 0; x < width; ++x) {
                const QPoint place = (corner + right * double(x) + down * double(y)).toPoint();
                if (grey.valid(place)) work(x, y, grey.constScanLine(place.y())[place.x()]);
            }
        }
    };
    int counts[256] = {}, darkest = 255, lightest = 0;
    forEach([&](size_t, size_t, int light) {
        ++counts[light];
        darkest = std::min(darkest, light);
        lightest = std::max(lightest, light);
    });
    const int ground = int(std::ranges::max_element(counts) - counts);
    const int contrast = std::max(ground - darkest, lightest - ground);
    std::vector<int> rows(height), columns(width);
    forEach([&](size_t x, size_t y, int light) {
        const bool isInk = 2 * std::abs(light - ground) > contrast;
        rows[y] += isInk;
        columns[x] += isInk;
    });
    return {runsOf(rows, 0.01 * double(width)), runsOf(columns, 0.01 * double(height))};
}
