#pragma once
#include "config/preferences.h"
#include <QDateTime>

/// Remembers which survey invitations the learner put away. Each stays away for half a day.
class SurveyDismissals {
public:
    explicit SurveyDismissals(Preferences &preferences) : preferences_(preferences) {}
    Task<bool> dismiss(int milestone, const QDateTime &now = QDateTime::currentDateTime());
    bool isSuppressed(int milestone, const QDateTime &now = QDateTime::currentDateTime()) const;

private:
    Preferences &preferences_;
};
