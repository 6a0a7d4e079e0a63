#pragma once
#include "features/ai/choices/ai_chat_settings.h"
#include "features/ai/keys/byok_key_storage.h"
#include "learner.h"
#include "result_of.h"

/// Completes the setup of the assistant.
inline Session &readyToAsk(Learner &learner, AiProvider provider = AiProvider::openai) {
    Session &session = *learner.app->session;
    auto &settings = session.service<AiChatSettings>();
    if (!settings.useAi()) resultOf(settings.enableAi());
    resultOf(settings.provider.set(provider));
    resultOf(settings.acceptModelConsent(settings.selectedModel()));
    resultOf(session.service<ByokKeyStorage>().write(
        provider, provider == AiProvider::claude ? "sk-ant-0123456789" : "sk-0123456789"));
    return session;
}
