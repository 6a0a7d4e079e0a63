#pragma once
#include "character_shape.h"
#include <QString>

struct KnownCharacter {
    char16_t letter;
    float rarity;
    CharacterShape shape;
};

/// What some strokes may be. The less it costs, the likelier.
struct Guess {
    const KnownCharacter *character;
    float cost;
};

/// How kana and kanji are written.
class KnownCharacters {
public:
    explicit KnownCharacters(const QString &file);
    std::vector<Guess> guess(const CharacterShape &written) const;
    static constexpr size_t mostStrokes = 30;

private:
    std::vector<const KnownCharacter *> resembling(const CharacterShape &written) const;
    std::array<std::vector<KnownCharacter>, mostStrokes + 1> byStrokes_;
};
