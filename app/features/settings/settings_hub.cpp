#include "settings_hub.h"
#include "config/settings.h"
#include "data/auth/auth_controller.h"
#include "ui/reports/report_sheets.h"
#include "ui/voice/voice_labels.h"

SettingsHub::SettingsHub(AuthController &auth, Settings &settings, ReportSheets &reports,
    AiSetup &assistant, const Texts &texts)
    : ViewModel(Ready),
      auth_(auth),
      settings_(settings),
      reports_(reports),
      assistant_(assistant),
      texts_(texts) {
    read();
    connect(&auth, &AuthController::changed, this, &SettingsHub::read);
    connect(&settings.language, &SettingSignal::changed, this, &SettingsHub::read);
    connect(&settings.voices.word, &SettingSignal::changed, this, &SettingsHub::read);
    connect(&settings.themeMode, &SettingSignal::changed, this, &SettingsHub::read);
    connect(&settings.keepScreenOn, &SettingSignal::changed, this, &SettingsHub::read);
    connect(&settings.romajiKana, &SettingSignal::changed, this, &SettingsHub::read);
}

void SettingsHub::read() {
    const auto &user = auth_.state().user;
    publish({.avatarUrl = user.avatarUrl.value_or(QString()),
        .nickname = user.nickname.value_or(QString()),
        .email = user.email,
        .wordVoice = voiceLabel(texts_, settings_.voices.word.value()),
        .language = languageCode(settings_.language.value()),
        .themeMode = int(settings_.themeMode.value()),
        .keepScreenOn = settings_.keepScreenOn.value(),
        .romajiKana = settings_.romajiKana.value()});
}

void SettingsHub::chooseLanguage(const QString &code) {
    settings_.language.set(code == "en" ? AppLocale::en : AppLocale::ko).start();
}

void SettingsHub::chooseTheme(int mode) { settings_.themeMode.set(ThemeMode(mode)).start(); }

void SettingsHub::keepScreenOn(bool on) { settings_.keepScreenOn.set(on).start(); }

void SettingsHub::toggleRomajiKana() {
    settings_.romajiKana.set(!settings_.romajiKana.value()).start();
}

void SettingsHub::sendFeedback() { reports_.showFeedbackSheet().start(); }
