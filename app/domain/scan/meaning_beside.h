#pragma once
#include "list_items.h"
#include "listed_forms.h"

/// Without the reading of an item in romaji: もの (mono) isn't モノ, "mono".
QString withoutRomaji(QString text, const TermSpan &item);

/// What stands beside an item in its row or, if that has no more than "A.", below and above it. Its
/// reading in Hangul only counts if there is nothing else, since many words sound alike in Korean:
/// むり 무리.
QStringList textsBeside(const TermSpan &item, const QString &line);

/// Whether something other than the item stands in its row, such as a meaning.
bool isExplained(const TermSpan &item, const QString &line);

/// The meanings in these.
QStringList meaningsBeside(const TermSpan &item, const QString &line);

/// Those of all items in kana, by which the dictionary finds words.
QStringList meaningsBeside(const ItemRows &rows, const QStringList &lines);

/// What stands beside the places of a term, other than the translations of sentences.
QString translationBeside(
    const SegmentedTerm &term, const QList<TermSpan> &places, const QStringList &lines);

/// Whether this is the translation of a sentence rather than a meaning.
bool isSentence(const QString &meaning);

/// The entry that means what stands beside the item. `entries` includes those of the meanings.
std::optional<DictionaryResult> meantBeside(const TermSpan &item, const QString &line,
    const QList<DictionaryResult> &candidates, const EntriesByItem &entries);

/// Whether the row has other meanings than the entries, as はな 콧물 for 花. In Korean, only taught
/// ones have meanings.
bool isExplainedOtherwise(
    const TermSpan &item, const QString &line, QList<DictionaryResult> entries);
