#include "features/ai/choices/ai_chat_settings.h"
#include "features/ai/choices/ai_preferences.h"
#include "features/ai/keys/byok_key_storage.h"
#include "features/ai/setup/ai_setup.h"
#include "features/ai/usage/ai_usage_stats.h"
#include "scenes.h"

static void choose(Learner &learner, AiProvider provider, bool agreed, bool withKey) {
    Session &session = *learner.app->session;
    auto &settings = session.service<AiChatSettings>();
    auto &keys = session.service<ByokKeyStorage>();
    settings.disableAi().detach();
    QTest::qWait(200);
    settings.enableAi().detach();
    settings.provider.set(provider).detach();
    QTest::qWait(200);
    if (agreed) settings.acceptModelConsent(settings.selectedModel()).detach();
    if (withKey) keys.write(provider, "sk-ant-api03-9fK2mQ7xLr5TzWc1").detach();
    else keys.remove(provider).detach();
    session.service<AiPreferences>().telemetryConsent.set(true).detach();
    QTest::qWait(200);
}

static void askForKey(Learner &learner) {
    choose(learner, AiProvider::claude, true, false);
    open(learner, "/settings/ai-model");
    learner.app->session->service<AiSetup>().begin();
    learner.sees("openai-key-input");
}

Scenes assistantSetupScenes(DevServer &server) {
    return {
        {"assistant-settings",
            [](Learner &learner) {
                choose(learner, AiProvider::claude, true, true);
                open(learner, "/settings/ai-model");
                learner.sees("ai-openai-key-delete");
                learner.press("ai-settings-advanced-toggle");
            }},
        {"assistant-consent",
            [](Learner &learner) {
                choose(learner, AiProvider::claude, false, false);
                open(learner, "/settings/ai-model");
                learner.app->session->service<AiSetup>().begin();
                learner.sees("openai-consent-agree");
            }},
        {"assistant-key", askForKey},
        {"assistant-key-refused",
            [](Learner &learner) {
                askForKey(learner);
                learner.type("openai-key-input", "sk-ant-api03-wrong-xLr5TzWc1");
                learner.press("openai-key-submit");
                learner.reads("openai-key-input-message", "Anthropic");
            }},
        {"assistant-key-checking",
            [&server](Learner &learner) {
                askForKey(learner);
                server.injectFault(
                    {.path = "/claude/v1/messages", .delay = std::chrono::seconds(4), .times = 1});
                learner.type("openai-key-input", "sk-ant-api03-9fK2mQ7xLr5TzWc1");
                learner.press("openai-key-submit");
            }},
        {"assistant-usage",
            [](Learner &learner) {
                choose(learner, AiProvider::claude, true, true);
                auto &stats = learner.app->session->service<AiUsageStats>();
                for (const AiModel model : {AiModel::claudeHaiku, AiModel::claudeSonnet,
                         AiModel::openaiLuna, AiModel::claudeSonnet}) {
                    stats.recordMessageSent(model);
                    stats.recordInferenceStarted(model);
                    stats.recordInferenceDone(model, std::chrono::milliseconds(4200),
                        {.inputTokens = 18933,
                            .outputTokens = 1512,
                            .cachedInputTokens = 14201,
                            .cacheWriteInputTokens = 2045,
                            .reasoningOutputTokens =
                                model == AiModel::openaiLuna ? std::optional(381) : std::nullopt});
                    stats.recordToolCallExecuted(
                        model, model == AiModel::openaiLuna ? "search_words" : "lookup_word");
                }
                stats.recordToolCallFailed(AiModel::claudeSonnet, "lookup_word");
                open(learner, "/settings/ai-stats");
            }},
    };
}
