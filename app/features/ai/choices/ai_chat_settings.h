#pragma once
#include "ai_models.h"
#include "config/setting.h"

class Session;

/// Whom the learner asks, and what they agreed to. Each model has a consent of its own.
class AiChatSettings : public QObject {
    Q_OBJECT
public:
    explicit AiChatSettings(Session &session);

    Setting<AiProvider> provider;
    Setting<AiModel> openAiModel, claudeModel;
    Setting<AiModel> &modelOf(AiProvider provider) {
        return provider == AiProvider::openai ? openAiModel : claudeModel;
    }
    /// The one that answers.
    AiModel selectedModel() { return modelOf(provider.value()).value(); }

    /// Whether the assistant is switched on.
    bool useAi() const;
    /// The server hears of it first; when it refuses, nothing changes.
    Task<> enableAi();
    // what comes before the assistant is there; a failure keeps it off
    std::function<Task<>()> beforeUse = nullptr;
    /// Takes all consents back. The choices stay.
    Task<> disableAi();

    /// Whether the learner wants the same conversations on all devices. This device asks for it by
    /// itself.
    bool autoSync() const;
    Task<> setAutoSync(bool on);

    bool consentedTo(AiModel model) const;
    /// Whether the provider may read scans and pictures: any consent to one of its models is
    /// enough.
    bool consentedToAny(AiProvider provider) const;
    Task<> acceptModelConsent(AiModel model);

signals:
    void changed();

private:
    QString keyOf(const char *name) const;
    QString consentKeyOf(AiModel model) const;
    Session &session_;
};
