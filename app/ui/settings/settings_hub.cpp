/*
 * Gathers the signed-in user's account and the device settings into one state for the settings
 * page. A choice is only written to its setting. The setting's change signal then calls read(),
 * which publishes everything anew, so the page shows what the settings hold.
 */
#include "settings_hub.h"
#include "config/settings.h"
#include "data/auth/auth_controller.h"

SettingsHub::SettingsHub(AuthController &auth, Settings &settings) : ViewModel(Ready), auth_(auth), settings_(settings) {
    read();
    connect(&auth, &AuthController::changed, this, &SettingsHub::read);
    connect(&settings.language, &SettingSignal::changed, this, &SettingsHub::read);
    connect(&settings.themeMode, &SettingSignal::changed, this, &SettingsHub::read);
    connect(&settings.keepScreenOn, &SettingSignal::changed, this, &SettingsHub::read);
}

void SettingsHub::read() {
    const auto &user = auth_.state().user;
    // Missing optional values become empty strings, so QML needs no null check.
    publish({.avatarUrl = user.avatarUrl.value_or(QString()),
             .nickname = user.nickname.value_or(QString()),
             .email = user.email,
             .language = languageCode(settings_.language.value()),
             .themeMode = int(settings_.themeMode.value()),
             .keepScreenOn = settings_.keepScreenOn.value()});
}

// Any code other than "en" chooses Korean.
void SettingsHub::chooseLanguage(const QString &code) { settings_.language.set(code == "en" ? AppLocale::en : AppLocale::ko).start(); }

// The number must be a value of ThemeMode, as read() gives it out, since the cast does not check
// it.
void SettingsHub::chooseTheme(int mode) { settings_.themeMode.set(ThemeMode(mode)).start(); }

void SettingsHub::keepScreenOn(bool on) { settings_.keepScreenOn.set(on).start(); }
