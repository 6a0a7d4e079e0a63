#pragma once
#include "ai_models.h"
#include "config/setting.h"
#include "conversation_backup.h"

class AiChatSettings;
class ByokKeyStorage;
class Session;
struct AiPreferences;

/// How the assistant shall answer.
struct ReplySettings {
    VALUE(ReplySettings)
    QML_VALUE_TYPE(replySettings)
    FIELD(QString, language);  // "ko", "en" or "ja"; empty: that of the application
    FIELD(QString, style);     // "concise" or "detailed"
    FIELD(bool, furigana) = true;
};

struct AssistantSettingsState {
    VALUE(AssistantSettingsState)
    QML_VALUE_TYPE(assistantSettingsState)
    FIELD(bool, useAi) = false;
    FIELD(int, provider) = 0;  // AiSetup.Provider
    FIELD(QString, providerLabel);
    FIELD(QVariantList, models);  // that it offers, as a picker shows them
    FIELD(QString, model);
    FIELD(bool, modelConsented) = false;
    FIELD(bool, keyKnown) = false;  // whether there is one
    FIELD(QString, key);            // its last letters, or nothing
    FIELD(ReplySettings, kept);
    FIELD(ReplySettings, wishes);  // not kept yet
    Q_PROPERTY(bool dirty READ dirty FINAL)
    bool dirty() const { return kept != wishes; }
};

/// Whether the assistant must not be disturbed now. The learner is told.
bool assistantIsBusy(Session &session);

/// All choices about the assistant. Most hold at once; how it answers waits here until it is saved.
class AssistantSettings : public ViewModel {
    VIEW_MODEL(AssistantSettingsState)
    Q_PROPERTY(ConversationBackup *backup READ backup CONSTANT FINAL)
    Q_PROPERTY(AnySetting *telemetryConsent READ telemetryConsent CONSTANT FINAL)
public:
    explicit AssistantSettings(Session &session);
    ConversationBackup *backup() { return &backup_; }
    /// Whether the maker hears how the assistant is used.
    AnySetting *telemetryConsent();

    Q_INVOKABLE void use(bool on);
    /// These lead on to the consent and the key that the new choice needs.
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
    Task<> choose(Task<> choice);
    Task<> forgetKey();
    Task<> saveReplySettings(ReplySettings wishes);

    Session &session_;
    AiChatSettings &settings_;
    AiPreferences &preferences_;
    ByokKeyStorage &keys_;
    ConversationBackup backup_;
};
