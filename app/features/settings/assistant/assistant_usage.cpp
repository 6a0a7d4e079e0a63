#include "assistant_usage.h"
#include "session.h"

AssistantUsage::AssistantUsage(Session &session)
    : ViewModel(Ready), stats_(session.service<AiUsageStats>()) {
    show({});
    connect(&stats_, &AiUsageStats::changed, this, [this] { show(state_.model); });
}

void AssistantUsage::show(const QString &model) {
    const QStringList models = stats_.byModel().keys();
    const AiUsage usage = stats_.byModel().value(model, stats_.totals());
    QList<ToolUsage> tools;
    for (const QString &name :
        usage.topTools().first(std::min<qsizetype>(10, usage.toolCalls.size())))
        tools += {.name = name,
            .calls = usage.toolCalls[name],
            .failures = usage.toolFailures.value(name)};
    publish({.any = stats_.totals().hasActivity(),
        .models = models,
        .model = model,
        .partial =
            models.contains(unassignedModel) && (model.isEmpty() || model == unassignedModel),
        .usage = usage,
        .avgInferenceMs = int(usage.avgInferenceMs()),
        .tools = tools});
}
