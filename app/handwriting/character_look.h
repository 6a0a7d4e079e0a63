#pragma once
#include "character_shape.h"

/// How a character looks, whatever the number, order and direction of its strokes.
class CharacterLook {
public:
    explicit CharacterLook(const CharacterShape &shape);
    /// 0 if both look the same, 1.4 if they have nothing in common.
    friend float distance(const CharacterLook &one, const CharacterLook &other);

private:
    static constexpr int side = 8;
    // the square roots of how much ink runs →, ↓, ↘ and ↗ in each cell of a grid
    std::array<quint8, 4 * side * side> ink_;
};
