#pragma once
#include "data/api/dictionary_api.h"

/// The readings that a text gives for its words, in brackets or elsewhere in a list:
/// 辛い（からい）, 食（た）べる.
struct Furigana {
    struct Reading {
        int line, end;      // where its word or kanji ends in `lines`
        int start, length;  // of the bracket that was there
        QString kana;
    };
    QStringList lines;  // without the readings
    QList<Reading> readings;

    /// The reading of a term at this place in `lines`. Empty if the text doesn't tell.
    QString of(const TermSpan &place) const;
    /// Converts places in `lines` to those in the text with the readings.
    QList<TermSpan> inText(QList<TermSpan> places) const;
};
/// Finds those in brackets, and joins the ends of words that are there: やす(む).
Furigana furiganaIn(const QStringList &lines);

/// Whether the kana agree: 食べ物 can be たべもの, but べ物 can't be もの.
bool canBeRead(const QString &text, const QString &kana);

/// Whether a text tells another reading than this, so that it means another word or a name, rather
/// than misspells it: うえの isn't こうずけ, but としゃかん is としょかん.
bool isReadOtherwise(const QString &told, const QString &reading);
