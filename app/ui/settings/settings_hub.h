/*
 * Declares the view model behind the settings page and the values it shows. The choosing methods
 * return at once, and the state follows when the setting reports its change.
 */
#pragma once
#include "core/view_model.h"

class AuthController;
struct Settings;

struct SettingsHubState {
    VALUE(SettingsHubState)
    QML_VALUE_TYPE(settingsHubState)
    FIELD(QString, avatarUrl);
    FIELD(QString, nickname);
    FIELD(QString, email);
    FIELD(QString, language);
    // The number of a ThemeMode, in the form that chooseTheme() takes back.
    FIELD(int, themeMode) = 0;
    FIELD(bool, keepScreenOn) = false;
};

/// The learner's account and what was chosen for this device.
class SettingsHub : public ViewModel {
    VIEW_MODEL(SettingsHubState)
public:
    SettingsHub(AuthController &auth, Settings &settings);
    Q_INVOKABLE void chooseLanguage(const QString &code);
    Q_INVOKABLE void chooseTheme(int mode);
    Q_INVOKABLE void keepScreenOn(bool on);

private:
    void read();
    // Both are references and must outlive the hub.
    AuthController &auth_;
    Settings &settings_;
};
