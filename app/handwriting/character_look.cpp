/*
 * Turns the strokes of a shape into a coarse grid of ink amounts by direction, and compares two
 * such grids. The constructor cuts strokes into short pieces, spreads their ink over nearby cells,
 * and stores square roots of the shares. distance() relies on that scaling.
 */
#include "character_look.h"
#include <algorithm>

CharacterLook::CharacterLook(const CharacterShape &shape) {
    std::array<float, 4 * side * side> ink{};
    // Shares the ink at a position between the four nearest cells, so that small shifts don't
    // matter.
    const auto add = [&ink](float x, float y, const std::array<float, 4> &ways) {
        const auto inGrid = [](float at) {
            // Maps -140 to 140 onto cell centres: 0 gives 3.5, half each to cells 3 and 4. The
            // upper limit of 6.999 keeps the next cell inside the grid.
            return std::clamp((at + 140) / 280 * side - 0.5f, 0.0f, side - 1.001f);
        };
        const float column = inGrid(x), row = inGrid(y), right = column - std::floor(column),
                    below = row - std::floor(row);
        float *cell = &ink[4 * (size_t(row) * side + size_t(column))];
        for (int way = 0; way < 4; ++way) {
            cell[way] += ways[way] * (1 - right) * (1 - below);
            cell[way + 4] += ways[way] * right * (1 - below);
            cell[way + 4 * side] += ways[way] * (1 - right) * below;
            cell[way + 4 * side + 4] += ways[way] * right * below;
        }
    };
    for (const StrokeShape &stroke : shape.strokes)
        for (size_t i = 0; i + 2 < stroke.size(); i += 2) {
            const float x = stroke[i], y = stroke[i + 1], across = stroke[i + 2] - x,
                        down = stroke[i + 3] - y, length = std::hypot(across, down);
            if (length < 1) continue;
            const int parts = int(length / 20) + 1;
            // Length times the cosine and sine of twice the angle, so a reversed stroke gives the
            // same values. 30 across and 0 down makes 2 parts with flat 15 and slanted 0.
            const float flat = (across * across - down * down) / length / float(parts),
                        slanted = 2 * across * down / length / float(parts);
            const std::array ways{std::max(flat, 0.0f), std::max(-flat, 0.0f),
                std::max(slanted, 0.0f), std::max(-slanted, 0.0f)};
            for (int part = 0; part < parts; ++part) {
                const float at = (float(part) + 0.5f) / float(parts);
                add(x + across * at, y + down * at, ways);
            }
        }
    // Keeps the division below defined when there is no ink.
    float all = 0.001f;
    for (const float each : ink) all += each;
    std::transform(ink.begin(), ink.end(), ink_.begin(),
        [all](float each) { return quint8(std::lround(255 * std::sqrt(each / all))); });
}

float distance(const CharacterLook &one, const CharacterLook &other) {
    int squares = 0;
    for (size_t i = 0; i < one.ink_.size(); ++i) {
        const int apart = one.ink_[i] - other.ink_[i];
        squares += apart * apart;
    }
    // The squares in one look add up to about 255² at most, which limits the result to about √2.
    return std::sqrt(float(squares)) / 255;
}
