#pragma once
#include "ai_models.h"
#include "core/view_model.h"
#include "l10n/texts_fwd.h"
#include "ui/assistant/assistant_access.h"

class AiChatSettings;
class ByokKeyStorage;
class Session;

struct AiSetupState {
    VALUE(AiSetupState)
    QML_VALUE_TYPE(aiSetupState)
    FIELD(int, gate) = 0;      // AiSetup.Gate
    FIELD(int, provider) = 0;  // AiSetup.Provider
    FIELD(QString, label);     // of the chosen provider, whom `vendor` runs
    FIELD(QString, vendor);
    FIELD(bool, keychainSilent) = false;
};

/// What the learner still lacks to talk to the assistant, and the way there.
class AiSetup : public ViewModel {
    VIEW_MODEL(AiSetupState)
public:
    enum Gate { Intro = int(AssistantGate::Intro), ConsentMissing, KeyChecking, KeyMissing, Chat };
    Q_ENUM(Gate)
    enum Provider { OpenAi = int(AiProvider::openai), Claude = int(AiProvider::claude) };
    Q_ENUM(Provider)

    explicit AiSetup(Session &session);
    AssistantGate gate() const { return AssistantGate(state_.gate); }

    /// Asks for the consent and the key that are missing, or for another key. True when the
    /// assistant is ready then.
    Task<bool> run(bool replaceKey = false);
    /// The same for a page.
    Q_INVOKABLE void begin() { run().start(); }

private:
    void read();
    Task<bool> agree();

    Session &session_;
    AiChatSettings &settings_;
    ByokKeyStorage &keys_;
};

/// Lets every page know how it stands.
void offerAiSetup(Session &session);

/// Why a message can't be sent yet, or nothing.
QString sendBlockedText(const Texts &texts, AssistantGate gate, AiProvider provider);
