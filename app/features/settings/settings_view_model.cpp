#include "settings_view_model.h"
#include "config/settings.h"
#include "data/auth/auth_controller.h"
#include "ui/reports/report_sheets.h"
#include "ui/voice/voice_labels.h"

SettingsViewModel::SettingsViewModel(AuthController &auth, Settings &settings,
    ReportSheets &reports, AiSetup &assistant, const Texts &texts)
    : ViewModel(Ready),
      auth_(auth),
      settings_(settings),
      reports_(reports),
      assistant_(assistant),
      texts_(texts) {
    read();
    connect(&auth, &AuthController::changed, this, &SettingsViewModel::read);
    connect(&settings.language, &AnySetting::changed, this, &SettingsViewModel::read);
    connect(&settings.voices.word, &AnySetting::changed, this, &SettingsViewModel::read);
}

void SettingsViewModel::read() {
    const auto &user = auth_.state().user;
    publish({.avatarUrl = user.avatarUrl.value_or(QString()),
        .nickname = user.nickname.value_or(QString()),
        .email = user.email,
        .wordVoice = voiceLabel(texts_, settings_.voices.word.value())});
}

void SettingsViewModel::readAccount() { auth_.loadSession().detach(); }

void SettingsViewModel::sendFeedback() { reports_.showFeedbackSheet().detach(); }
