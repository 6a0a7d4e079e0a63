#pragma once
#include "character_look.h"
#include <QString>

struct KnownCharacter {
    char16_t letter;
    float rarity;
    CharacterShape shape;
    CharacterLook look;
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
    /// Expects about the usual strokes.
    std::vector<Candidate> match(const CharacterShape &written) const;
    /// Also finds characters that were written with other strokes but look right, such as 口 in a
    /// single one.
    std::vector<Candidate> matchLook(const CharacterShape &written) const;
    static constexpr size_t maxStrokes = 30;
    /// Of a stroke. Above it, the number, order or direction of the strokes is probably unusual.
    static constexpr float usualCost = 0.11f;

private:
    std::vector<const KnownCharacter *> resembling(const CharacterShape &written) const;
    std::array<std::vector<KnownCharacter>, maxStrokes + 1> byStrokes_;
};
