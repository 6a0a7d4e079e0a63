#include "achievements_list.h"
#include "data/repositories/word_repository.h"
#include "domain/achievements/achievement_defs.h"
#include "session.h"

AchievementsList::AchievementsList(Session &session)
    : study_(session.service<StudyRepository>()), words_(session.service<WordRepository>()) {}

Task<> AchievementsList::load(Run) {
    const auto achievements = study_.achievements();
    const auto mastered = words_.count(WordListScope::Mastered);
    const auto streak = study_.streakDays();
    const auto reviews = study_.totalReviewed();

    const auto unlocked = co_await achievements;
    const StudyTotals totals{.masteredWords = co_await mastered,
        .streakDays = co_await streak,
        .reviews = co_await reviews};
    QHash<QString, DateTime> dates;
    for (const AchievementResponse &each : unlocked) dates[each.type] = each.unlockedAt;

    AchievementsListState next{
        .unlocked = int(unlocked.size()), .total = int(achievementDefs().size())};
    for (const auto category :
        {AchievementCategory::Special, AchievementCategory::Milestone, AchievementCategory::Streak,
            AchievementCategory::Volume, AchievementCategory::Accuracy}) {
        AchievementGroup group;
        for (const AchievementDef &def : achievementDefsByCategory(category)) {
            AchievementRow row{.id = def.id,
                .textKey = def.textKey(),
                .progress = achievementProgress(def, totals),
                .target = def.target};
            if (dates.contains(def.id)) row.unlockedAt = dates[def.id];
            group.rows += row;
        }
        next.groups += group;
    }
    publish(next);
}
