#pragma once
#include "config/preferences.h"
#include "data/api/study_api.h"

/// The start of the study day, relative to midnight in UTC+9.
inline std::chrono::minutes dayStartOf(const QuizSettingsResponse &settings) {
    return std::chrono::minutes(60 * settings.notificationHour + settings.notificationMinute);
}

/// The start of the study day that the learner has chosen on this device, and in which time zone.
/// The server knows it only in UTC+9, which has no summer time.
class ChosenDayStart {
public:
    struct Choice {
        QString timeZone;
        std::chrono::minutes utcOffset, start;
        bool operator==(const Choice &) const = default;
        /// The same hour of the learner's clock, if summer time has begun or ended since.
        std::chrono::minutes startNow() const;
    };

    ChosenDayStart(Preferences &preferences, const QString &userId)
        : preferences_(preferences), key_("quelta_day_start_" + userId) {}
    std::optional<Choice> choice() const;
    void choose(std::chrono::minutes start);
    void forget() { preferences_.remove(key_).detach(); }

private:
    Preferences &preferences_;
    const QString key_;
};
