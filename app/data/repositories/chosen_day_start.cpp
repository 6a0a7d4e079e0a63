#include "chosen_day_start.h"

using namespace std::chrono_literals;
using std::chrono::minutes;

static minutes utcOffsetAt(Moment time, const QString &timeZone) {
    return minutes(QTimeZone(timeZone.toUtf8()).offsetFromUtc(DateTime(time).local()) / 60);
}

/// Never moves it past midnight in UTC+9, which would give all study days another date.
minutes ChosenDayStart::Choice::startAt(Moment time) const {
    const minutes moved = start + utcOffset - utcOffsetAt(time, timeZone);
    return moved >= 0min && moved < 24h ? moved : start;
}

std::optional<ChosenDayStart::Choice> ChosenDayStart::choice() const {
    const QStringList stored = preferences_.list(key_);
    if (stored.size() != 3) return {};
    return Choice{stored[0], minutes(stored[1].toInt()), minutes(stored[2].toInt())};
}

void ChosenDayStart::choose(minutes start, const QString &timeZone) {
    const minutes offset = utcOffsetAt(momentNow(), timeZone);
    preferences_
        .setList(key_, {timeZone, QString::number(offset.count()), QString::number(start.count())})
        .detach();
}

/// A device in another time zone may have moved it already, where summer time begins or ends some
/// weeks earlier. Then this one doesn't move it again.
void ChosenDayStart::follow(minutes start) {
    const auto known = choice();
    if (known && start == known->startNow()) choose(start, known->timeZone);
    else if (!known || start != known->startAt(momentNow() + 4 * 7 * 24h)) choose(start);
}
