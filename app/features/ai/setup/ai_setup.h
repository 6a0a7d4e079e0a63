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

/// Whether the learner's language model may be used, or which steps are missing.
class AiSetup : public ViewModel {
    VIEW_MODEL(AiSetupState)
public:
    enum Gate { Intro = int(AssistantGate::Intro), ConsentMissing, KeyChecking, KeyMissing, Chat };
    Q_ENUM(Gate)
    enum Provider { OpenAi = int(AiProvider::openai), Claude = int(AiProvider::claude) };
    Q_ENUM(Provider)

    explicit AiSetup(Session &session);
    AssistantGate gate() const { return AssistantGate(state_.gate); }
    AssistantGate gateFor(AiModel model) const;
    /// For scans and images, for which the consent for any model of the provider suffices.
    AssistantGate pictureGate() const;
    /// Identify the selected model and the one for images with their API key, or are empty if it
    /// can't be used.
    QString usableModel() const;
    QString usablePictureModel() const;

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
