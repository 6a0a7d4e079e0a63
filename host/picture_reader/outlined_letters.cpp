#include "outlined_letters.h"
#include <cstdlib>
#include <numeric>

namespace {

/// Light pixels that dark ones enclose: a part of a letter, or the ground inside of one, as in 口.
struct Area {
    std::vector<size_t> pixels, border;
    bool isLetter = false;
};

struct Areas {
    Area ground;  // around the letters
    std::vector<Area> enclosed;
};

void append(Area &all, const Area &more) {
    all.pixels.insert(all.pixels.end(), more.pixels.begin(), more.pixels.end());
    all.border.insert(all.border.end(), more.border.begin(), more.border.end());
}

Areas areasBetweenDark(const Pixels &pixels, float dark) {
    constexpr size_t speck = 4;
    const auto width = size_t(pixels.width), count = pixels.light.size();
    std::vector<char> known(count);
    Areas areas;
    for (size_t first = 0; first < count; ++first) {
        if (known[first] || pixels.light[first] < dark) continue;
        Area area{{first}, {}};
        known[first] = true;
        bool isAtEdge = false;
        for (size_t i = 0; i < area.pixels.size(); ++i) {
            const size_t at = area.pixels[i], x = at % width;
            isAtEdge |= x == 0 || x == width - 1 || at < width || at + width >= count;
            bool isBorder = false;
            const auto reach = [&](bool exists, size_t next) {
                if (!exists) return;
                if (pixels.light[next] < dark) isBorder = true;
                else if (!known[next]) {
                    known[next] = true;
                    area.pixels.push_back(next);
                }
            };
            reach(x > 0, at - 1);
            reach(x < width - 1, at + 1);
            reach(at >= width, at - width);
            reach(at + width < count, at + width);
            if (isBorder) area.border.push_back(at);
        }
        if (isAtEdge) append(areas.ground, area);
        else if (area.pixels.size() >= speck) areas.enclosed.push_back(std::move(area));
    }
    return areas;
}

/// How far the pixels are from the nearest of some areas, through the dark.
class Distances {
public:
    static constexpr int tooFar = 10'000;

    Distances(const Pixels &pixels, float dark)
        : pixels_(pixels), dark_(dark), steps_(pixels.light.size(), tooFar) {}

    int operator[](size_t at) const { return steps_[at]; }

    void add(const Area &area) {
        std::vector<size_t> front = area.border, next;
        for (const size_t at : front) steps_[at] = 0;
        for (int step = 1; step <= farthest() && !front.empty(); ++step, front.swap(next)) {
            next.clear();
            for (const size_t at : front) spread(at, step, next);
        }
    }

private:
    int farthest() const { return pixels_.height / 6; }

    /// Every other step is also diagonal, which makes the distances nearly round.
    void spread(size_t at, int step, std::vector<size_t> &next) {
        const int x = int(at) % pixels_.width, y = int(at) / pixels_.width;
        for (int j = std::max(0, y - 1); j <= std::min(pixels_.height - 1, y + 1); ++j) {
            for (int i = std::max(0, x - 1); i <= std::min(pixels_.width - 1, x + 1); ++i) {
                const size_t to = size_t(j) * size_t(pixels_.width) + size_t(i);
                if ((step % 2 && i != x && j != y) || steps_[to] <= step) continue;
                steps_[to] = step;
                if (pixels_.light[to] < dark_) next.push_back(to);
            }
        }
    }

    const Pixels &pixels_;
    const float dark_;
    std::vector<int> steps_;
};

/// The usual distance between letters and the ground around them.
int outlineOf(const std::vector<Area> &areas, const Distances &toGround) {
    std::vector<int> widths;
    for (const Area &area : areas)
        for (const size_t at : area.border) widths.push_back(toGround[at]);
    const auto usual = widths.begin() + std::ptrdiff_t(widths.size() / 3);
    std::ranges::nth_element(widths, usual);
    return *usual;
}

/// Returns all letters. Tells them from the ground inside of them, surest first: ground is one
/// outline away from letters on all sides.
Area findLetters(
    std::vector<Area> &areas, const Distances &toGround, Distances &toLetters, int outline) {
    Area letters;
    const auto isOutline = [&](int steps) {
        return std::abs(steps - outline) <= 0.3 * outline + 1;
    };
    const auto groundness = [&](const Area &area) {
        int sum = 0;
        for (const size_t at : area.border)
            sum += isOutline(toLetters[at]) - isOutline(toGround[at]);
        return double(sum) / double(area.border.size());
    };
    for (;;) {
        Area *surest = nullptr;
        double least = 0.5;
        for (Area &area : areas) {
            if (area.isLetter) continue;
            const double ground = groundness(area);
            if (ground >= least) continue;
            least = ground;
            surest = &area;
        }
        if (!surest) return letters;
        surest->isLetter = true;
        append(letters, *surest);
        toLetters.add(*surest);
    }
}

std::vector<float> lightOf(const Pixels &pixels, const std::vector<size_t> &area) {
    std::vector<float> light;
    for (const size_t at : area) light.push_back(pixels.light[at]);
    return light;
}

/// The part of the dark pixels that belongs to the outlines of letters.
double partOfOutlines(const Pixels &pixels, float dark, const Distances &toLetters, int outline) {
    double all = 0, outlines = 0;
    for (size_t at = 0; at < pixels.light.size(); ++at) {
        if (pixels.light[at] >= dark) continue;
        ++all;
        outlines += toLetters[at] <= 1.3 * outline + 1;
    }
    return outlines / all;
}

}  // namespace

bool mayHaveOutline(const Pixels &pixels, float dark) {
    size_t enclosed = 0;
    for (const Area &area : areasBetweenDark(pixels, dark).enclosed) enclosed += area.pixels.size();
    return enclosed > pixels.light.size() / 50;
}

std::optional<Pixels> outlinedLetters(const Pixels &pixels, float dark, bool mayBeStrokes) {
    auto [ground, areas] = areasBetweenDark(pixels, dark);
    const int mostParts = 30 * pixels.width / pixels.height;  // a pattern has more
    if (ground.border.empty() || areas.empty() || std::ssize(areas) > mostParts) return {};
    Distances toGround(pixels, dark), toLetters(pixels, dark);
    toGround.add(ground);
    const int outline = outlineOf(areas, toGround);
    if (outline == Distances::tooFar) return {};
    const Area letters = findLetters(areas, toGround, toLetters, outline);
    if (letters.pixels.size() < pixels.light.size() / 50) return {};

    const float white = percentile(lightOf(pixels, letters.pixels), 0.8);
    // Dark letters enclose light areas, too: 日 looks like 二 with an outline. Only short words
    // consist of such letters alone.
    const bool mayBeDark = white < percentile(lightOf(pixels, ground.pixels), 0.95) + 16,
               isShort = pixels.width < 3 * pixels.height;
    const double stroke = 2.0 * double(letters.pixels.size()) / double(letters.border.size()),
                 thickness = (stroke + outline) / pixels.height;
    if (mayBeDark && !mayBeStrokes && (isShort || thickness > 0.2)) return {};
    if (partOfOutlines(pixels, dark, toLetters, outline) < (mayBeDark ? 0.95 : 0.85)) return {};

    Pixels drawn{pixels.width, pixels.height, std::vector(pixels.light.size(), 255.f)};
    const float contrast = std::max(1.f, white - dark);
    for (const size_t at : letters.pixels)
        drawn.light[at] = 255 * std::clamp((white - pixels.light[at]) / contrast, 0.f, 1.f);
    // a thin outline has gaps, through which letters join the ground
    const float usual = percentile(lightOf(pixels, ground.pixels), 0.9),
                between = std::midpoint(usual, white);
    if (white - usual > 48)
        for (const size_t at : ground.pixels)
            drawn.light[at] =
                255 * std::clamp((white - pixels.light[at]) / (white - between), 0.f, 1.f);
    return drawn;
}
