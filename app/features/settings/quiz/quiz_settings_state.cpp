#include "quiz_settings_state.h"
#include "domain/quiz/card_mix.h"
#include "domain/quiz/day_start.h"

static bool sameWordbooks(const QStringList &some, const QStringList &others) {
    return QSet(some.begin(), some.end()) == QSet(others.begin(), others.end());
}

UpdateQuizSettingsRequest QuizSettingsState::changes() const {
    using Settings = QuizSettingsResponse;
    const auto changed = [&](auto Settings::*setting) {
        return chosen.*setting == saved.*setting ? std::nullopt : std::optional(chosen.*setting);
    };
    // another device may have changed the other share of the same 100 %
    const bool sameShares =
        !changed(&Settings::exampleQuizRatio) && !changed(&Settings::writingQuizRatio);
    const auto share = [&](int percent) {
        return sameShares ? std::nullopt : std::optional(percent);
    };
    return {
        .exampleQuizEnabled = changed(&Settings::exampleQuizEnabled),
        .exampleQuizRatio = share(chosen.exampleQuizRatio),
        .followUpHours = changed(&Settings::followUpHours),
        .jlptFilter = chosen.jlptFilter == saved.jlptFilter
            ? std::nullopt
            : std::optional(chosen.jlptFilter.value_or(0)),
        .leechThreshold = changed(&Settings::leechThreshold),
        .newCardOrder = changed(&Settings::newCardOrder),
        .newCardRatio = changed(&Settings::newCardRatio),
        .newMixMode = changed(&Settings::newMixMode),
        .notificationEnabled = changed(&Settings::notificationEnabled),
        .notificationHour = changed(&Settings::notificationHour),
        .notificationMinute = changed(&Settings::notificationMinute),
        .sessionSize = changed(&Settings::sessionSize),
        .timeLimitSeconds = changed(&Settings::timeLimitSeconds),
        .wordbookIds = sameWordbooks(chosen.wordbookIds, saved.wordbookIds)
            ? std::nullopt
            : std::optional(chosen.wordbookIds),
        .writingQuizEnabled = changed(&Settings::writingQuizEnabled),
        .writingQuizRatio = share(chosen.writingQuizRatio),
    };
}

NewCardOrder::Value QuizSettingsState::newCardOrder() const {
    using namespace NewCardOrder;
    for (const Value order : {Recent, Oldest})
        if (chosen.newCardOrder == wireName(order)) return order;
    return Random;
}

QString QuizSettingsState::dayStartLocal() const { return localDayStart(chosen); }

QString QuizSettingsState::dayStartHere() const {
    const QTime inKorea(chosen.notificationHour, chosen.notificationMinute);
    return dayStartLocal() == inKorea.toString("HH:mm") ? QString() : dayStartLocal();
}

QList<int> QuizSettingsState::cards() const {
    const auto mix = previewCardMix(
        chosen.sessionSize, {.example = chosen.exampleQuizRatio, .writing = writingShare()});
    return {mix.value(QuizCardKind::Word), mix.value(QuizCardKind::Example),
        mix.value(QuizCardKind::Writing)};
}

QStringList QuizSettingsState::unavailable() const {
    QStringList ids = chosen.wordbookIds;
    ids.removeIf([&](const QString &id) { return !saved.unavailableWordbookIds.contains(id); });
    return ids;
}
