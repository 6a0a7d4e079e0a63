#pragma once
#include <QList>
#include <QString>
#include <optional>

/// Categories in display order.
enum class AchievementCategory { Special, Milestone, Streak, Volume, Accuracy };

/// An achievement by its ID on the server.
struct AchievementDef {
    QString id;
    AchievementCategory category;
    std::optional<int> target = {};
    /// The key of its title in the texts of achievements. The key of the description ends in
    /// "Desc".
    QString textKey() const;
};

const QList<AchievementDef> &achievementDefs();
QList<AchievementDef> achievementDefsByCategory(AchievementCategory category);

/// Statistics that achievements are based on.
struct StudyTotals {
    int masteredWords = 0, streakDays = 0, reviews = 0;
};

/// Progress towards the target. Some achievements have none.
std::optional<int> achievementProgress(const AchievementDef &def, const StudyTotals &totals);
