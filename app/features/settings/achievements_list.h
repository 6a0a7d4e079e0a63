#pragma once
#include "core/view_model.h"
#include "data/repositories/study_repository.h"

class Session;
class WordRepository;

struct AchievementRow {
    VALUE(AchievementRow)
    QML_VALUE_TYPE(achievementRow)
    FIELD(QString, id);
    FIELD(QString, textKey);     // key of its title; the description's ends in "Desc"
    FIELD(QString, unlockedOn);  // the study day, or empty
    OPTIONAL(int, progress);     // towards `target`, if it is countable
    OPTIONAL(int, target);
};

/// Achievements of a category, identified by its index.
struct AchievementGroup {
    VALUE(AchievementGroup)
    QML_VALUE_TYPE(achievementGroup)
    FIELD(QList<AchievementRow>, rows);
};

struct AchievementsListState {
    VALUE(AchievementsListState)
    QML_VALUE_TYPE(achievementsListState)
    FIELD(int, unlocked) = 0;
    FIELD(int, total) = 0;
    FIELD(QList<AchievementGroup>, groups);
};

/// All achievements with their progress.
class AchievementsList : public ViewModel {
    VIEW_MODEL(AchievementsListState)
public:
    explicit AchievementsList(Session &session);

private:
    Task<> load(Run) override;
    StudyRepository &study_;
    WordRepository &words_;
};
