#pragma once
#include "config/preferences.h"
#include "core/date_time.h"
#include "data/api/study_api.h"
#include <QTimeZone>

/// The start of the study day, relative to midnight in UTC+9.
inline std::chrono::minutes dayStartOf(const QuizSettingsResponse &settings) {
    return std::chrono::minutes(60 * settings.notificationHour + settings.notificationMinute);
}

/// The start of the study day that the server had last, and in which time zone it was chosen: that
/// of this device, as far as it knows. The server has it only in UTC+9, which has no summer time.
/// So the first device that is used after summer time has begun or ended moves it.
class ChosenDayStart {
public:
    struct Choice {
        QString timeZone;
        std::chrono::minutes utcOffset, start;
        bool operator==(const Choice &) const = default;
        /// The same hour of the clock there, if summer time has begun or ended until then.
        std::chrono::minutes startAt(Moment time) const;
        std::chrono::minutes startNow() const { return startAt(momentNow()); }
    };

    ChosenDayStart(Preferences &preferences, const QString &userId)
        : preferences_(preferences), key_("quelta_day_start_" + userId) {}
    std::optional<Choice> choice() const;
    void choose(
        std::chrono::minutes start, const QString &timeZone = QTimeZone::systemTimeZoneId());
    /// Takes over what the server has now.
    void follow(std::chrono::minutes start);

private:
    Preferences &preferences_;
    const QString key_;
};
