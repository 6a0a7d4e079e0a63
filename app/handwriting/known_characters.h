#pragma once
#include "character_shape.h"
#include <QString>

struct KnownCharacter {
    char16_t letter;
    float rarity;
    CharacterShape shape;
};

/// A possible character for some strokes. Lower costs are more likely.
struct Candidate {
    const KnownCharacter *character;
    float cost;
};

/// The reference strokes of all kana and kanji.
class KnownCharacters {
public:
    explicit KnownCharacters(const QString &file);
    std::vector<Candidate> match(const CharacterShape &written) const;
    static constexpr size_t maxStrokes = 30;

private:
    std::vector<const KnownCharacter *> resembling(const CharacterShape &written) const;
    std::array<std::vector<KnownCharacter>, maxStrokes + 1> byStrokes_;
};
