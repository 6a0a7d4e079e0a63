#pragma once
#include <QList>
#include <QString>
#include <optional>

/// Where an achievement is listed, in the order of the lists.
enum class AchievementCategory { Special, Milestone, Streak, Volume, Accuracy };

/// An achievement that the server may grant, by the identifier that it uses.
struct AchievementDef {
    QString id;
    AchievementCategory category;
    std::optional<int> target = {};
    /// The name of its title among the texts of achievements; that of its description ends in
    /// "Desc".
    QString textKey() const;
};

const QList<AchievementDef> &achievementDefs();
QList<AchievementDef> achievementDefsByCategory(AchievementCategory category);

/// What the learner has done so far.
struct StudyTotals {
    int masteredWords = 0, streakDays = 0, reviews = 0;
};

/// How far the learner has come, up to the target. Some achievements have no measure.
std::optional<int> achievementProgress(const AchievementDef &def, const StudyTotals &totals);
