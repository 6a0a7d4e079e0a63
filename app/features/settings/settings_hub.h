#pragma once
#include "ai_setup.h"

class AuthController;
class ReportSheets;
struct Settings;

struct SettingsHubState {
    VALUE(SettingsHubState)
    QML_VALUE_TYPE(settingsHubState)
    FIELD(QString, avatarUrl);
    FIELD(QString, nickname);
    FIELD(QString, email);
    FIELD(QString, wordVoice);
    FIELD(QString, language);
    FIELD(int, themeMode)
    = 0;
    FIELD(bool, keepScreenOn)
    = false;
    FIELD(bool, romajiKana)
    = true;
};

/// The learner's account and what was chosen for this device.
class SettingsHub : public ViewModel {
    VIEW_MODEL(SettingsHubState)
    Q_PROPERTY(AiSetup *assistant READ assistant CONSTANT FINAL)
public:
    SettingsHub(AuthController &auth, Settings &settings, ReportSheets &reports, AiSetup &assistant,
        const Texts &texts);
    AiSetup *assistant() { return &assistant_; }
    Q_INVOKABLE void chooseLanguage(const QString &code);
    Q_INVOKABLE void chooseTheme(int mode);
    Q_INVOKABLE void keepScreenOn(bool on);
    Q_INVOKABLE void toggleRomajiKana();
    Q_INVOKABLE void sendFeedback();

private:
    void read();
    AuthController &auth_;
    Settings &settings_;
    ReportSheets &reports_;
    AiSetup &assistant_;
    const Texts &texts_;
};
