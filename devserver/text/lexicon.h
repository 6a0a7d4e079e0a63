#pragma once
#include "devserver/text/morphemes.h"
#include <span>

namespace dev {

/// A word of the dictionary in some morphemes.
struct Term {
    QString term, reading;
    size_t size = 0;     // how many morphemes it has
    QString usual = {};  // how it is usually written
};

/// The longest word with which these morphemes begin, as it is written here, or else as it usually
/// is. Without a term if the dictionary has none.
Term termAt(std::span<const Morpheme> morphemes);

/// This reading of a word in kanji, or the most usual one if it is seldom read so, as MeCab reads
/// some.
QString usualReading(const QString &term, const QString &reading = {});

/// Whether a word of several morphemes may be read so, as 十分 じゅっぷん and 一日 ついたち.
bool isReadingOf(const QString &term, const QString &reading);

/// The verb or adjective that somebody means who says this of a thing: 点ける for 電気をつける.
/// Without a term if any may be meant.
Term saidOf(const QString &thing, const QString &reading);

/// What is meant by a morpheme between these texts, if MeCab takes it for something else there:
/// 暗い by the particle くらい in 外はくらいです. Else empty.
QString meantBetween(const QString &before, const Morpheme &word, const QString &next);

}  // namespace dev
