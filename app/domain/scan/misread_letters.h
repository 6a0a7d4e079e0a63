#pragma once
#include "listed_words.h"

// Text recognition takes letters for similar ones. What stands beside a word in a list tells it.

/// Adds what the items may be: 牛丼 for 牛井.
ItemRows withSimilarLetters(ItemRows rows);

/// Keeps one of these for each item: the word that the meaning or reading beside it tells, or else
/// the usual one. Without those, a single kanji is only another one if it is `unclear`.
ItemRows withLikeliestLetters(const ItemRows &rows, const QStringList &lines,
    const EntriesByItem &entries, const QString &unclear);

/// How many letters of a term may be misread.
qsizetype unclearLetters(const QString &term, const QString &unclear);

/// Whether a term is only written with a single kana, which may be anything, or beside unclear
/// kanji, as 宿 in 宿顔.
bool mayBeMisread(const QString &term, const QList<TermSpan> &places, const QStringList &lines,
    const QString &unclear);

/// Whether a list has other meanings beside a term in kanji, so that it may be misread: 雪 isn't
/// 천둥.
bool isContradicted(const QString &term, const ListedWords &listed, const QStringList &lines,
    const EntriesByItem &entries);
