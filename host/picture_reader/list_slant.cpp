#include "list_slant.h"
#include <algorithm>
#include <cmath>
#include <optional>

static double startOf(const LineBox &row) { return row.middle.x() - row.length / 2; }

/// From the beginning of a row to that of the next one in the same column.
static std::optional<double> slantToNext(const LineBox &row, const std::vector<LineBox> &rows) {
    const LineBox *next = nullptr;
    for (const LineBox &other : rows) {
        const double down = other.middle.y() - row.middle.y();
        const bool isAlike =
            std::min(row.height, other.height) > 0.7 * std::max(row.height, other.height);
        const bool isBelow = isAlike && down > 0.7 * row.height && down < 4 * row.height &&
            std::abs(startOf(other) - startOf(row)) < 0.45 * down;
        if (isBelow && (!next || other.middle.y() < next->middle.y())) next = &other;
    }
    if (!next) return std::nullopt;
    return std::atan2(startOf(row) - startOf(*next), next->middle.y() - row.middle.y());
}

/// How much the boxes side by side differ in height, compared with their letters.
static double unevenness(const std::vector<LineBox> &rows, double slant) {
    const LineBox page{.angle = slant};
    double sum = 0;
    for (const LineBox &row : rows) {
        double nearest = row.height;
        for (const LineBox &other : rows)
            if (std::abs(other.middle.x() - row.middle.x()) > (other.length + row.length) / 2)
                nearest = std::min(
                    nearest, std::abs(page.from(other.middle).y() - page.from(row.middle).y()));
        sum += nearest / row.height;
    }
    return sum / double(rows.size());
}

double slantOfList(const std::vector<LineBox> &rows) {
    std::vector<double> slants;
    for (const LineBox &row : rows)
        if (const auto slant = slantToNext(row, rows)) slants.push_back(*slant);
    if (slants.size() < 4) return 0;
    const auto middle = slants.begin() + std::ssize(slants) / 2;
    std::ranges::nth_element(slants, middle);
    // more precisely: the meanings are at the height of their words
    double best = *middle, least = INFINITY;
    for (double change = -0.09; change < 0.091; change += 0.005) {
        const double uneven = unevenness(rows, *middle + change) + std::abs(change);
        if (uneven < least) least = uneven, best = *middle + change;
    }
    // most pages lie straight
    return unevenness(rows, 0) < least + 0.05 ? 0 : best;
}
