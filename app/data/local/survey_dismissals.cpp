#include "survey_dismissals.h"

using namespace std::chrono_literals;

static QString keyOf(int milestone) {
    return "quelta.survey.dismissed." + QString::number(milestone);
}

Task<bool> SurveyDismissals::dismiss(int milestone, const QDateTime &now) {
    return preferences_.setText(keyOf(milestone), now.toString(Qt::ISODateWithMs));
}

bool SurveyDismissals::isSuppressed(int milestone, const QDateTime &now) const {
    const auto dismissed =
        QDateTime::fromString(preferences_.text(keyOf(milestone)).value_or(""), Qt::ISODateWithMs);
    if (!dismissed.isValid() || dismissed > now) return false;
    return std::chrono::milliseconds(dismissed.msecsTo(now)) < 12h;
}
