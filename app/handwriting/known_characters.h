#pragma once
#include "character_shape.h"
#include <QString>

struct KnownCharacter {
    char16_t letter;
    float rarity;
    CharacterShape shape;
};

/// A possible character for some strokes. Lower costs are more likely.
struct Guess {
    const KnownCharacter *character;
    float cost;
};

/// The reference strokes of all kana and kanji.
class KnownCharacters {
public:
    explicit KnownCharacters(const QString &file);
    std::vector<Guess> guess(const CharacterShape &written) const;
    static constexpr size_t mostStrokes = 30;

private:
    std::vector<const KnownCharacter *> resembling(const CharacterShape &written) const;
    std::array<std::vector<KnownCharacter>, mostStrokes + 1> byStrokes_;
};
