#pragma once
#include "character_shape.h"
#include <QString>

/// A character as it is taught, in a square of 255.
struct DrawnCharacter {
    char16_t letter;
    float rarity;  // 0 to 0.255
    std::vector<StrokeLine> strokes;
};

/// What `scripts/import-strokes` wrote.
std::vector<DrawnCharacter> drawnCharacters(const QString &file);
