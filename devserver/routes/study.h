#pragma once
#include "devserver/core/call.h"

namespace dev {

/// The current study day, such as "2026-07-01". It starts at the reminder time in Korea, regardless
/// of the learner's location.
std::string today(const Call &call);

/// The study day of a time, in a query with the learner's settings.
std::string studyDaySql(const std::string &time);

/// The words that the quiz may use with the current settings, also mastered ones, as `w` with their
/// progress `p` and the settings `s`.
std::string wordsInScopeSql();

/// The study of a term, in a query: what the learner has learnt of the words that have it. Null if
/// that is nothing.
std::string studySql(const std::string &term);

/// The same for a word that is being studied, perhaps under a former term: from now on all words
/// that the learner has for this term belong to the study.
Json beginStudy(const Call &call, const Json &wordId, const Json &termId = nullptr);

/// Of the word's present term, or of the given one.
Json progressOf(const Call &call, const Json &wordId, const Json &termId = nullptr);

/// Somebody else's word or a copy of it as it is now, since they may correct or hide it; null for
/// an own one, which is only kept when it is deleted. It is translated when it is read, since the
/// learner's language may change.
Json wordToKeep(const Call &call, const Json &wordId);

/// The word of a rating with its `termId` and `word`: the learner's, or else as it was then. Null
/// if it was hidden then and still is.
Json ratedWord(const Call &call, const Json &review);

/// The rated cards and statistics of the day `day`.
Json historyOf(const Call &call);

}  // namespace dev
