#include "quiz_settings.h"
#include "core/rebase.h"
#include "data/http/api_failure.h"
#include "data/api/study_cards.h"
#include "data/repositories/study_repository.h"
#include "domain/quiz/day_start.h"
#include "domain/study/study_day.h"
#include "native/push_token_service.h"
#include "native/screen_reader.h"
#include "session.h"
#include "settings_texts.h"
#include "ui.h"

QuizSettings::QuizSettings(Session &session, PushTokenService &reminders, bool expandAdvanced)
    : study_(session.service<StudyRepository>()),
      reminders_(reminders),
      ui_(session.ui),
      wordbooks_(session.service<WordbookRepository>(), true),
      expandAdvanced_(expandAdvanced),
      canRemind_(reminders.isAvailable()) {
    connect(&study_, &StudyRepository::settingsChanged, this, &QuizSettings::follow);
    const auto &reader = session.service<ScreenReaderStatus>();
    const auto followReader = [this, &reader] {
        change([&](auto &next) { next.isHeard = reader.isRunning(); });
    };
    connect(&reader, &ScreenReaderStatus::changed, this, followReader);
    followReader();
}

/// Keeps unsaved changes, also those that were made while others were being saved.
void QuizSettings::follow(const QuizSettingsResponse &saved) {
    change([&](auto &next) {
        next.chosen = rebase(next.chosen, editedSince(next.saved, sent_, saved), saved);
        next.saved = saved;
    });
}

Task<> QuizSettings::load(Run) {
    follow(co_await study_.syncSettings());
    finishLoading();
}

void QuizSettings::complete(QuizSettingsResponse &chosen) {
    chosen.exampleQuizEnabled = chosen.exampleQuizRatio > 0;
    chosen.writingQuizEnabled = chosen.writingQuizRatio > 0;
    if (chosen.newMixMode == NewMixMode::automatic) chosen.newCardRatio = 20;
}

namespace {
enum QuizSettingsSaveResult { Saved, PermissionDenied, RegistrationFailed };
}

static Task<QuizSettingsSaveResult> allowReminders(PushTokenService &reminders) {
    if (!co_await reminders.requestPermission()) co_return PermissionDenied;
    co_return co_await reminders.registerToken() ? Saved : RegistrationFailed;
}

/// Owned by the repository, so that the settings are saved even if the page is closed.
static Task<QuizSettingsSaveResult> keep(
    StudyRepository &study, PushTokenService &reminders, UpdateQuizSettingsRequest changes) {
    const auto result =
        changes.notificationEnabled == true ? co_await allowReminders(reminders) : Saved;
    if (result != Saved) changes.notificationEnabled.reset();
    if (changes != UpdateQuizSettingsRequest()) co_await study.updateSettings(changes);
    if (changes.notificationEnabled == false) co_await reminders.unregisterToken();
    co_return result;
}

/// Whether the changes only apply from tomorrow, since today's words are already selected.
static Task<bool> holdsFromTomorrow(StudyRepository &study, UpdateQuizSettingsRequest changes) {
    if (!changes.jlptFilter && !changes.newCardOrder && !changes.newCardRatio &&
        !changes.newMixMode && !changes.sessionSize && !changes.wordbookIds)
        co_return false;
    try {
        co_return (co_await study.quizDeck()).initialized;
    } catch (const std::exception &) { co_return false; }
}

/// Says what the changes mean for today's quiz. Another start of the day can make it yesterday's.
static Task<QString> describeSaved(
    StudyRepository &study, const Ui &ui, QuizSettingsState settings) {
    const auto texts = SettingsTexts(ui.texts).quiz();
    const auto dayWith = [now = momentNow()](const QuizSettingsResponse &each) {
        return studyDayOf(now, dayStartOf(each));
    };
    const QString before = dayWith(settings.saved), after = dayWith(settings.chosen);
    if (after < before) co_return texts.savedForYesterday(settings.dayStartLocal());
    if (after > before) co_return texts.savedForNewDay();
    const bool later = co_await holdsFromTomorrow(study, settings.changes());
    co_return later ? texts.savedForTomorrow() : texts.saved();
}

/// Shows the result even if the page is closed.
static Task<> tell(StudyRepository &study, const Ui &ui, QuizSettingsState settings,
    Task<QuizSettingsSaveResult> kept) {
    const auto texts = SettingsTexts(ui.texts).quiz();
    try {
        switch (co_await kept) {
        case Saved: ui.say(co_await describeSaved(study, ui, settings)); break;
        case PermissionDenied: ui.warn(texts.notificationDenied()); break;
        case RegistrationFailed: ui.warn(texts.notificationRegisterFailed()); break;
        }
    } catch (const std::exception &) { ui.warn(std::current_exception(), texts.saveFailed()); }
}

Task<> QuizSettings::send() {
    const QuizSettingsState sent = state();
    sent_ += sent.chosen;
    const auto kept = keep(study_, reminders_, sent.changes());
    const auto failed = failureOf(kept);
    tell(study_, ui_, sent, kept).detach();
    const auto failure = co_await failed;
    if (failure && mayBeDone(failure)) refresh();
    if (failure) co_return;
    sent_.clear();
    if (co_await kept != Saved)  // only reminders stay off
        change(
            [](auto &next) { next.chosen.notificationEnabled = next.saved.notificationEnabled; });
}
