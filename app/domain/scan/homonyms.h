#pragma once
#include "listed_words.h"

/// Whether the server only guesses the term wherever it stands: then it tells no reading.
bool isGuessed(const QString &term, const QList<TermSpan> &places);

/// Whether a term is only a guess, since the text has it in kana, and neither a meaning beside it
/// nor the sentence tells it from other words that are as likely: かぜ is 風 or 風邪.
bool mayBeHomonym(const SegmentedTerm &term, const QList<TermSpan> &places,
    const ListedWords &listed, const QStringList &lines, const EntriesByItem &entries);
