#pragma once
#include "features/ai/setup/ai_setup.h"

class AuthController;
class ReportSheets;
struct Settings;

struct SettingsState {
    VALUE(SettingsState)
    QML_VALUE_TYPE(settingsState)
    FIELD(QString, avatarUrl);
    FIELD(QString, nickname);
    FIELD(QString, email);
    FIELD(QString, wordVoice);
};

/// The overview of the settings.
class SettingsViewModel : public ViewModel {
    VIEW_MODEL(SettingsState)
    Q_PROPERTY(AiSetup *assistant READ assistant CONSTANT FINAL)
public:
    SettingsViewModel(AuthController &auth, Settings &settings, ReportSheets &reports,
        AiSetup &assistant, const Texts &texts);
    AiSetup *assistant() { return &assistant_; }
    /// The nickname and picture may have been changed on another device.
    Q_INVOKABLE void readAccount();
    Q_INVOKABLE void sendFeedback();

private:
    void read();
    AuthController &auth_;
    Settings &settings_;
    ReportSheets &reports_;
    AiSetup &assistant_;
    const Texts &texts_;
};
