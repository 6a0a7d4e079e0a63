#pragma once
#include "config/setting.h"
#include "conversation_backup.h"
#include "features/ai/ai_models.h"

class AiChatSettings;
class ByokKeyStorage;
class Session;
struct AiPreferences;

/// Preferences for replies.
struct ReplySettings {
    VALUE(ReplySettings)
    QML_VALUE_TYPE(replySettings)
    FIELD(QString, language);  // "ko", "en" or "ja"; empty for the language of the interface
    FIELD(QString, style);     // "concise" or "detailed"
    FIELD(bool, furigana) = true;
};

struct AssistantSettingsState {
    VALUE(AssistantSettingsState)
    QML_VALUE_TYPE(assistantSettingsState)
    FIELD(bool, useAi) = false;
    FIELD(int, provider) = 0;  // AiSetup.Provider
    FIELD(QString, providerLabel);
    FIELD(QVariantList, models);  // options for the picker
    FIELD(QString, model);
    FIELD(bool, modelConsented) = false;
    FIELD(bool, keyKnown) = false;  // whether a key is stored
    FIELD(QString, key);            // masked key, or empty
    FIELD(ReplySettings, kept);
    FIELD(ReplySettings, wishes);  // not kept yet
    Q_PROPERTY(bool dirty READ dirty FINAL)
    bool dirty() const { return kept != wishes; }
};

/// Whether the assistant is busy. Shows a notice in that case.
bool assistantIsBusy(Session &session);

/// Settings of the assistant. Most take effect at once; the preferences for replies have to be
/// saved.
class AssistantSettings : public ViewModel {
    VIEW_MODEL(AssistantSettingsState)
    Q_PROPERTY(ConversationBackup *backup READ backup CONSTANT FINAL)
    Q_PROPERTY(bool leadsToBackup MEMBER leadsToBackup_ CONSTANT FINAL)
    Q_PROPERTY(AnySetting *telemetryConsent READ telemetryConsent CONSTANT FINAL)
public:
    /// `leadsToBackup` scrolls to the backup, which can be restored there.
    AssistantSettings(Session &session, bool leadsToBackup);
    ConversationBackup *backup() { return &backup_; }
    /// Consent to sending usage statistics.
    AnySetting *telemetryConsent();

    Q_INVOKABLE void use(bool on);
    /// Also ask for the missing consent and API key.
    Q_INVOKABLE void chooseProvider(int provider);
    Q_INVOKABLE void chooseModel(const QString &name);
    Q_INVOKABLE void replaceKey();
    Q_INVOKABLE void deleteKey();

    Q_INVOKABLE void setLanguage(const QString &language) {
        change([&](auto &s) { s.wishes.language = language; });
    }
    Q_INVOKABLE void setStyle(const QString &style) {
        change([&](auto &s) { s.wishes.style = style; });
    }
    Q_INVOKABLE void setFurigana(bool on) {
        change([&](auto &s) { s.wishes.furigana = on; });
    }
    Q_INVOKABLE void save();

    Q_INVOKABLE bool assistantIsBusy() const { return ::assistantIsBusy(session_); }

private:
    void read();
    ReplySettings savedReplySettings() const;
    Task<> setEnabled(bool on);
    Task<QString> disableMessage();
    Task<> forgetKey();
    Task<> saveReplySettings(ReplySettings wishes);

    Session &session_;
    AiChatSettings &settings_;
    AiPreferences &preferences_;
    ByokKeyStorage &keys_;
    ConversationBackup &backup_;
    const bool leadsToBackup_;
};
