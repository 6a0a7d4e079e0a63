#pragma once
#include <QString>

namespace dev {

/// The Japanese in a question, with all that belongs to it: 3時に会いましょう in "What does
/// 3時に会いましょう mean?". Empty if there is none.
QString japaneseIn(const QString &question);

/// The question with 語 for each Japanese text in it.
QString withoutJapanese(const QString &question);

/// Whether the dictionary has the answer: what 語 means, how it is read, how it differs, whether
/// the learner has it, or an example. Not how rude it is, or why one says so.
bool isAnsweredByDictionary(const QString &withoutJapanese);

/// Whether the question names a particle or an ending, as "Why is は read so?" and "What is
/// 〜たい?", for which the dictionary has 葉 and 帯.
bool isAboutGrammar(const QString &question);

}  // namespace dev
