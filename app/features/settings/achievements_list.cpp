#include "achievements_list.h"
#include "data/repositories/quiz_repository.h"
#include "data/repositories/word_repository.h"
#include "domain/achievements/achievement_defs.h"
#include "domain/quiz/day_start.h"
#include "domain/study/study_day.h"
#include "quiz_due_count.h"
#include "session.h"

AchievementsList::AchievementsList(Session &session)
    : study_(session.service<StudyRepository>()), words_(session.service<WordRepository>()) {
    refreshAfter(session.service<QuizRepository>(), &QuizRepository::studied);
    refreshAfter(study_, &StudyRepository::studied);
    refreshAfter(session.service<QuizDueCount>(), &QuizDueCount::dayBegan);
}

Task<> AchievementsList::load(Run) {
    const auto achievements = study_.achievements();
    const auto mastered = words_.count(WordListScope::Mastered);
    const auto streak = study_.streakDays();
    const auto reviews = study_.totalReviewed();
    const auto settings = study_.syncSettings();

    const auto unlocked = co_await achievements;
    const StudyTotals totals{.masteredWords = co_await mastered,
        .streakDays = co_await streak,
        .reviews = co_await reviews};
    const auto dayStart = dayStartOf(co_await settings);
    QHash<QString, QString> days;
    for (const AchievementResponse &each : unlocked)
        days[each.type] = studyDayOf(each.unlockedAt.moment(), dayStart).replace('-', '.');

    AchievementsListState next{
        .unlocked = int(unlocked.size()), .total = int(achievementDefs().size())};
    for (const auto category :
        {AchievementCategory::Special, AchievementCategory::Milestone, AchievementCategory::Streak,
            AchievementCategory::Volume, AchievementCategory::Accuracy}) {
        AchievementGroup group;
        for (const AchievementDef &def : achievementDefsByCategory(category)) {
            group.rows += AchievementRow{.id = def.id,
                .textKey = def.textKey(),
                .unlockedOn = days.value(def.id),
                .progress = achievementProgress(def, totals),
                .target = def.target};
        }
        next.groups += group;
    }
    publish(next);
}
