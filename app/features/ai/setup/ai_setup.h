#pragma once
#include "core/view_model.h"
#include "features/ai/ai_models.h"
#include "l10n/texts.h"
#include "ui/assistant/assistant_access.h"

class AiChatSettings;
class ByokKeyStorage;
class Session;

struct AiSetupState {
    VALUE(AiSetupState)
    QML_VALUE_TYPE(aiSetupState)
    FIELD(int, gate) = 0;      // AiSetup.Gate
    FIELD(int, provider) = 0;  // AiSetup.Provider
    FIELD(QString, model);
    FIELD(bool, keyRefused) = false;
    FIELD(QString, label);  // of the chosen provider, whom `vendor` runs
    FIELD(QString, vendor);
    FIELD(bool, keychainSilent) = false;
};

/// The missing steps until the assistant can be used.
class AiSetup : public ViewModel {
    VIEW_MODEL(AiSetupState)
public:
    enum Gate { Intro = int(AssistantGate::Intro), ConsentMissing, KeyChecking, KeyMissing, Chat };
    Q_ENUM(Gate)
    enum Provider { OpenAi = int(AiProvider::openai), Claude = int(AiProvider::claude) };
    Q_ENUM(Provider)

    explicit AiSetup(Session &session);
    AssistantGate gate() const { return AssistantGate(state_.gate); }

    /// Asks for the missing consent and API key, or for a new key. Returns whether the assistant
    /// can be used then.
    Task<bool> run(bool replaceKey = false);
    /// The same for a model that may not be selected yet.
    Task<bool> prepare(AiModel model, bool replaceKey = false);
    /// The same for QML.
    Q_INVOKABLE void begin() { run().detach(); }

private:
    void read();
    Task<bool> agree(AiModel model);

    Session &session_;
    AiChatSettings &settings_;
    ByokKeyStorage &keys_;
};

/// Provides the state of the setup to other pages.
void offerAiSetup(Session &session);

/// Why a message can't be sent yet, or empty.
QString sendBlockedText(const Texts &texts, AssistantGate gate, AiProvider provider);
