#pragma once
#include "config/setting.h"
#include "features/ai/ai_models.h"

class Session;

/// The selected provider and models, and the consents to use them. Each model needs its own.
class AiChatSettings : public QObject {
    Q_OBJECT
public:
    explicit AiChatSettings(Session &session);

    Setting<AiProvider> provider;
    Setting<AiModel> openAiModel, claudeModel;
    Setting<AiModel> &modelOf(AiProvider provider) {
        return provider == AiProvider::openai ? openAiModel : claudeModel;
    }
    /// The model of the selected provider.
    AiModel selectedModel() { return modelOf(provider.value()).value(); }

    /// Whether the assistant is enabled.
    bool useAi() const;
    /// Fails without any change if the server can't be informed.
    Task<> enableAi();
    // runs before the assistant is enabled; if it fails, the assistant stays disabled
    std::function<Task<>()> beforeUse = nullptr;
    /// Revokes all consents. The selected models stay.
    Task<> disableAi();

    /// Whether this device synchronizes conversations.
    bool autoSync() const;
    Task<> setAutoSync(bool on);

    /// Only while the assistant is enabled.
    bool consentedTo(AiModel model) const;
    /// Whether the provider may process scans and images. The consent for any of its models
    /// suffices.
    bool consentedToAny(AiProvider provider) const;
    Task<> acceptModelConsent(AiModel model);

signals:
    void changed();

private:
    QString keyOf(const char *name) const;
    QString consentKeyOf(AiModel model) const;
    Session &session_;
};
