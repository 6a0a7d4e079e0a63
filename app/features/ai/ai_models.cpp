/*
 * Converts providers and models to display names, and stored names back to values. The lookups
 * lean on the order of AiModel: labels are read by index, the provider follows from a comparison,
 * and the cheapest and default models are found by their place in chatModels().
 */
#include "ai_models.h"

QString labelOf(AiProvider provider) {
    return provider == AiProvider::openai ? "OpenAI" : "Claude";
}
QString vendorOf(AiProvider provider) {
    return provider == AiProvider::openai ? "OpenAI" : "Anthropic";
}

QString labelOf(AiModel model) {
    constexpr const char *labels[] = {"GPT-6 Luna", "GPT-6.1 Terra", "GPT-6.2 Sol",
        "Claude Haiku 5.5", "Claude Sonnet 5.5", "Claude Opus 5.5"};
    return labels[int(model)];
}

AiProvider providerOf(AiModel model) {
    // A new OpenAI model must stand before claudeHaiku in the enum.
    return model < AiModel::claudeHaiku ? AiProvider::openai : AiProvider::claude;
}

QList<AiModel> chatModels(AiProvider provider) {
    if (provider == AiProvider::openai)
        return {AiModel::openaiLuna, AiModel::openaiTerra, AiModel::openaiSol};
    return {AiModel::claudeHaiku, AiModel::claudeSonnet, AiModel::claudeOpus};
}

AiModel smallModel(AiProvider provider) { return chatModels(provider).first(); }

AiProvider providerNamed(const QString &name) {
    return name == wireName(AiProvider::claude) ? AiProvider::claude : AiProvider::openai;
}

AiModel modelNamed(AiProvider provider, const QString &name) {
    const QList<AiModel> models = chatModels(provider);
    for (const AiModel model : models)
        if (wireName(model) == name) return model;
    // A name from the other provider isn't found either: "gpt-6-luna" with Claude gives
    // claudeSonnet, the second entry.
    return models[1];
}
