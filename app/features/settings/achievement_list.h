#pragma once
#include "core/view_model.h"
#include "data/repositories/study_repository.h"

class Session;
class WordRepository;

struct AchievementRow {
    VALUE(AchievementRow)
    QML_VALUE_TYPE(achievementRow)
    FIELD(QString, id);
    FIELD(QString, textKey);  // of its title; that of its description ends in "Desc"
    OPTIONAL(DateTime, unlockedAt);
    OPTIONAL(int, progress);  // towards `target`, where it can be counted
    OPTIONAL(int, target);
};

/// Achievements of one kind. Its place among the groups names the kind.
struct AchievementGroup {
    VALUE(AchievementGroup)
    QML_VALUE_TYPE(achievementGroup)
    FIELD(QList<AchievementRow>, rows);
};

struct AchievementListState {
    VALUE(AchievementListState)
    QML_VALUE_TYPE(achievementListState)
    FIELD(int, unlocked) = 0;
    FIELD(int, total) = 0;
    FIELD(QList<AchievementGroup>, groups);
};

/// What the learner has achieved, and how far it is to the rest.
class AchievementList : public ViewModel {
    VIEW_MODEL(AchievementListState)
public:
    explicit AchievementList(Session &session);

private:
    Task<> load(Run) override;
    StudyRepository &study_;
    WordRepository &words_;
};
