#pragma once
#include <QString>

namespace dev {

/// The question with 語 for each Japanese text in it.
QString withoutJapanese(const QString &question);

/// Whether the dictionary has the answer: what 語 means, how it is read, how it differs, whether
/// the learner has it, or an example. Not how rude it is, or why one says so.
bool isAnsweredByDictionary(const QString &withoutJapanese);

/// Whether the question names a particle, as "Why is は read so?", rather than 葉.
bool isAboutParticle(const QString &question);

}  // namespace dev
