#include "achievement_defs.h"

const QList<AchievementDef> &achievementDefs() {
    using enum AchievementCategory;
    static const QList<AchievementDef> defs{
        {"first_quiz", Special},
        {"words_50", Milestone, 50},
        {"words_100", Milestone, 100},
        {"words_250", Milestone, 250},
        {"words_500", Milestone, 500},
        {"words_1000", Milestone, 1000},
        {"words_2000", Milestone, 2000},
        {"words_5000", Milestone, 5000},
        {"streak_3", Streak, 3},
        {"streak_7", Streak, 7},
        {"streak_14", Streak, 14},
        {"streak_30", Streak, 30},
        {"streak_60", Streak, 60},
        {"streak_100", Streak, 100},
        {"streak_365", Streak, 365},
        {"reviews_500", Volume, 500},
        {"reviews_1000", Volume, 1000},
        {"reviews_5000", Volume, 5000},
        {"perfect_session", Accuracy},
        {"accuracy_week_80", Accuracy},
        {"daily_goal_streak_7", Streak, 7},
        {"daily_goal_streak_30", Streak, 30},
    };
    return defs;
}

QString AchievementDef::textKey() const {
    QString key;
    for (const QString &word : id.split('_'))
        key += key.isEmpty() ? word : word[0].toUpper() + word.mid(1);
    return key;
}

QList<AchievementDef> achievementDefsByCategory(AchievementCategory category) {
    QList<AchievementDef> defs = achievementDefs();
    defs.removeIf([=](const AchievementDef &def) { return def.category != category; });
    return defs;
}

std::optional<int> achievementProgress(const AchievementDef &def, const StudyTotals &totals) {
    if (!def.target) return {};
    if (def.id.startsWith("words_")) return std::min(totals.masteredWords, *def.target);
    if (def.id.startsWith("streak_")) return std::min(totals.streakDays, *def.target);
    if (def.id.startsWith("reviews_")) return std::min(totals.reviews, *def.target);
    return {};
}
