#pragma once
#include "config/preferences.h"
#include <QDateTime>

/// Remembers dismissed survey invitations, which stay hidden for 12 hours.
class SurveyDismissals {
public:
    explicit SurveyDismissals(Preferences &preferences) : preferences_(preferences) {}
    Task<bool> dismiss(int milestone, const QDateTime &now = QDateTime::currentDateTime());
    bool isSuppressed(int milestone, const QDateTime &now = QDateTime::currentDateTime()) const;

private:
    Preferences &preferences_;
};
