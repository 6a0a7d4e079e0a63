#pragma once
#include "devserver/core/call.h"

namespace dev {

/// The learner's study day, such as "2026-07-01". It begins at the reminder time in Korea, wherever
/// the learner is.
std::string today(const Call &call);

/// The words that the settings let the quiz ask, as `w` with their progress `p` and the settings
/// `s`.
extern const char *const quizWords;

Json progressOf(const Call &call, const Json &wordId);

/// The learner's ratings as the history tells them: without those of deleted words, which other
/// counts keep.
extern const char *const historyRatings;

/// The rated cards of the day `day` among the request's values, with the day's counts.
Json historyOf(const Call &call);

/// Notes the achievements that the learner has reached by now.
void unlockAchievements(Call &call);

/// How many days up to today were study days on which `condition` held for the ratings `r`, without
/// a gap.
int runOfDays(const Call &call, const std::string &condition);

}  // namespace dev
