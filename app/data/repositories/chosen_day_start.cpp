#include "chosen_day_start.h"
#include "core/date_time.h"
#include <QTimeZone>

using namespace std::chrono_literals;
using std::chrono::minutes;

static ChosenDayStart::Choice chosenNow(minutes start) {
    const QTimeZone here = QTimeZone::systemTimeZone();
    return {.timeZone = here.id(),
        .utcOffset = minutes(here.offsetFromUtc(DateTime::now().local()) / 60),
        .start = start};
}

/// Never moves it past midnight in UTC+9, which would give all study days another date.
minutes ChosenDayStart::Choice::startNow() const {
    const Choice now = chosenNow(start);
    const minutes moved = start + utcOffset - now.utcOffset;
    return now.timeZone == timeZone && moved >= 0min && moved < 24h ? moved : start;
}

std::optional<ChosenDayStart::Choice> ChosenDayStart::choice() const {
    const QStringList stored = preferences_.list(key_);
    if (stored.size() != 3) return {};
    return Choice{stored[0], minutes(stored[1].toInt()), minutes(stored[2].toInt())};
}

void ChosenDayStart::choose(minutes start) {
    const Choice now = chosenNow(start);
    preferences_
        .setList(key_,
            {now.timeZone, QString::number(now.utcOffset.count()), QString::number(start.count())})
        .detach();
}
