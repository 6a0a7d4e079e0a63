#include "quiz_settings.h"
#include "data/repositories/study_repository.h"
#include "native/push_token_service.h"
#include "session.h"
#include "settings_texts.h"
#include "ui.h"

QuizSettings::QuizSettings(Session &session, PushTokenService &reminders, bool expandAdvanced)
    : study_(session.service<StudyRepository>()),
      reminders_(reminders),
      ui_(session.ui),
      wordbooks_(session.service<WordbookRepository>(), true),
      expandAdvanced_(expandAdvanced) {
    connect(&study_, &StudyRepository::settingsChanged, this,
        [this](const QuizSettingsResponse &settings) {
            change([&](auto &next) { next.saved = settings; });
        });
}

Task<> QuizSettings::load(Run) {
    const QuizSettingsResponse saved = co_await study_.getSettings();
    publish({.saved = saved, .chosen = saved});
}

void QuizSettings::complete(QuizSettingsResponse &chosen) {
    chosen.exampleQuizEnabled = chosen.exampleQuizRatio > 0;
    chosen.writingQuizEnabled = chosen.writingQuizRatio > 0;
    if (chosen.newMixMode == "auto") chosen.newCardRatio = 20;
}

namespace {
enum QuizSettingsSaveResult { Saved, PermissionDenied, RegistrationFailed, NoReminders };
}

static Task<QuizSettingsSaveResult> allowReminders(PushTokenService &reminders) {
    switch (co_await reminders.requestPermission()) {
    case PushTokenService::Unavailable: co_return NoReminders;
    case PushTokenService::Denied: co_return PermissionDenied;
    case PushTokenService::Granted: break;
    }
    co_return co_await reminders.registerToken() ? Saved : RegistrationFailed;
}

/// Belongs to the repository: whoever leaves the page in the meantime gets the settings saved all
/// the same.
static Task<QuizSettingsSaveResult> keep(
    StudyRepository &study, PushTokenService &reminders, UpdateQuizSettingsRequest changes) {
    const auto result =
        changes.notificationEnabled == true ? co_await allowReminders(reminders) : Saved;
    if (result != Saved) changes.notificationEnabled.reset();
    if (changes != UpdateQuizSettingsRequest()) co_await study.updateSettings(changes);
    if (changes.notificationEnabled == false) co_await reminders.unregisterToken();
    co_return result;
}

/// They hear of it, too.
static Task<> tell(StudyRepository &, const Ui &ui, Task<QuizSettingsSaveResult> kept) {
    const auto texts = ui.texts.settings().quiz();
    try {
        switch (co_await kept) {
        case Saved: ui.say(texts.saved()); break;
        case PermissionDenied: ui.warn(texts.notificationDenied()); break;
        case RegistrationFailed: ui.warn(texts.notificationRegisterFailed()); break;
        case NoReminders: ui.warn(texts.notificationUnavailable()); break;
        }
    } catch (const std::exception &) { ui.warn(texts.saveFailed()); }
}

Task<> QuizSettings::send() {
    const QuizSettingsResponse sent = state().chosen;
    const auto kept = keep(study_, reminders_, state().changes());
    const auto failed = failureOf(kept);
    tell(study_, ui_, kept).start();
    // what was chosen meanwhile is yet to be saved
    if (co_await failed || state().chosen != sent) co_return;
    change([](auto &next) { next.chosen = next.saved; });
}
