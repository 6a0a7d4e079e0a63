#pragma once
#include "character_shape.h"
#include <QString>

/// Reference strokes of a character, in a 255×255 square.
struct DrawnCharacter {
    char16_t letter;
    float rarity;  // penalty for rare characters, 0 to 0.255
    std::vector<StrokeLine> strokes;
};

/// Reads a file written by `scripts/import-strokes`.
std::vector<DrawnCharacter> drawnCharacters(const QString &file);
