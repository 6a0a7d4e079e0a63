#pragma once
#include "data/api/dictionary_api.h"

/// The terms into which the server cut the lines. A verb is called 五段動詞 or 一段動詞 where its
/// form shows what it is: いらない is of 要る, いない of 居る.
QList<SegmentedTerm> termsInText(SegmentResponse answer, const QStringList &lines);

/// Which of the entries that the dictionary gave for a term of a text it is: one that is written
/// so, and where the text tells how it is read, read so. A term in kana is one word, whose usual
/// spelling may have kanji. The form in which an entry stands there comes first.
QList<DictionaryResult> entriesInText(
    const SegmentedTerm &term, const QList<DictionaryResult> &entries);
