/*
 * Counts each event of the assistant twice, in the totals and under its model, saves both in the
 * preferences and, with consent, tells the server. The constructor first takes over statistics in
 * a former layout, so that later events continue the sums. The recording methods supply an event
 * name, a change to the counters and sometimes a payload; record does the rest in a fixed order:
 * count, save, report, signal. Saving and reporting are detached, so callers don't wait for
 * storage or network.
 */
#include "ai_usage_stats.h"
#include "data/api/feedback_api.h"
#include "data/api/quelta_api_client.h"
#include "features/ai/choices/ai_preferences.h"

/// Earlier versions kept only the statistics of the latest learner.
static void moveFormer(Preferences &preferences, const QString &userId, const QString &key) {
    static constexpr auto formerKey = "ai_usage_stats_v1", ownerKey = "ai_usage_stats_learner";
    const auto former = preferences.text(formerKey);
    // Without a noted owner, the statistics go to the learner who is signed in. Those of another
    // learner stay where they are until that one returns. Copying and removing are requested as
    // one change.
    if (former && preferences.text(ownerKey).value_or(userId) == userId)
        preferences.change({{key, former}, {formerKey, {}}, {ownerKey, {}}}).detach();
}

AiUsageStats::AiUsageStats(Session &session)
    : session_(session), key_("ai_usage_stats_v1:" + session.userId) {
    Preferences &preferences = *session.platform.preferences;
    moveFormer(preferences, session.userId, key_);
    Json kept;
    try {
        kept = parseJson(preferences.text(key_).value_or("{}"));
    } catch (const JsonError &) {
        // start with empty statistics
    }
    if (!kept.is_object()) return;
    totals_ = AiUsage::read(kept);
    const Json models = kept.value("byModel", Json());
    // The former layout has no split by model, so its sums become one entry and the models still
    // add up to the totals. AiUsage::read ignores the stored version and keeps 2, so the next save
    // is in the current layout.
    if (kept.value("version", Json()) != 2) {
        if (totals_.hasActivity()) byModel_[unassignedModel] = totals_;
    } else if (models.is_object()) {
        for (const auto &[model, usage] : models.items())
            if (usage.is_object()) byModel_[QString::fromStdString(model)] = AiUsage::read(usage);
    }
}

void AiUsageStats::recordMessageSent(AiModel model) {
    record(model, "chat.message_sent", [](AiUsage &usage) { ++usage.messagesSent; });
}

void AiUsageStats::recordInferenceStarted(AiModel model) {
    record(model, "chat.inference_started", [](AiUsage &usage) { ++usage.requestCount; });
}

void AiUsageStats::recordInferenceDone(
    AiModel model, std::chrono::milliseconds time, const ChatUsage &reported) {
    struct Figure {
        const char *name;
        std::optional<qint64> reported;
        qint64 AiUsage::*sum, AiUsage::*reports;
    };
    const Figure figures[] = {
        {"inputTokens", reported.inputTokens, &AiUsage::inputTokens, &AiUsage::inputTokenReports},
        {"outputTokens", reported.outputTokens, &AiUsage::outputTokens,
            &AiUsage::outputTokenReports},
        {"cachedInputTokens", reported.cachedInputTokens, &AiUsage::cachedInputTokens,
            &AiUsage::cachedInputTokenReports},
        {"cacheWriteInputTokens", reported.cacheWriteInputTokens, &AiUsage::cacheWriteInputTokens,
            &AiUsage::cacheWriteInputTokenReports},
        {"reasoningOutputTokens", reported.reasoningOutputTokens, &AiUsage::reasoningOutputTokens,
            &AiUsage::reasoningOutputTokenReports},
    };
    const qint64 duration = std::max<qint64>(0, time.count());
    QJsonObject payload{{"durationMs", duration}};
    // An empty optional compares as less than 0, so this skips both unreported and negative
    // figures.
    for (const Figure &figure : figures)
        if (figure.reported >= 0) payload[figure.name] = *figure.reported;
    record(
        model, "chat.inference_done",
        [&](AiUsage &usage) {
            ++usage.inferenceCount;
            usage.totalInferenceMs += duration;
            // With 120 input tokens and no cached figure reported, inputTokens grows by 120 and
            // inputTokenReports by 1, while both cached counters stay. An average can thus be
            // taken over actual reports.
            for (const Figure &figure : figures) {
                if (!(figure.reported >= 0)) continue;
                usage.*figure.sum += *figure.reported;
                ++(usage.*figure.reports);
            }
        },
        payload);
}

void AiUsageStats::recordInferenceError(AiModel model) {
    record(model, "chat.inference_error", [](AiUsage &usage) { ++usage.errorCount; });
}

void AiUsageStats::recordCancelled(AiModel model) {
    record(model, "chat.cancelled_by_user", [](AiUsage &usage) { ++usage.cancelledCount; });
}

void AiUsageStats::recordToolCallExecuted(AiModel model, const QString &tool) {
    record(model, "chat.tool_call_executed", [&](AiUsage &usage) { ++usage.toolCalls[tool]; },
        {{"toolName", tool}});
}

void AiUsageStats::recordToolCallFailed(AiModel model, const QString &tool) {
    record(model, "chat.tool_call_failed", [&](AiUsage &usage) { ++usage.toolFailures[tool]; },
        {{"toolName", tool}});
}

void AiUsageStats::record(AiModel model, const char *event,
    const std::function<void(AiUsage &)> &count, QJsonObject payload) {
    const QString name = wireName(providerOf(model)) + ":" + wireName(model);
    // The callback runs twice, so it must only change the counters it is given.
    count(totals_);
    count(byModel_[name]);
    Json kept = encode(totals_);
    kept["byModel"] = encode(byModel_);
    session_.platform.preferences->setText(key_, jsonText(kept)).detach();
    if (session_.service<AiPreferences>().telemetryConsent.value())
        report(event, name, payload).detach();
    emit changed();
}

// The arguments are taken by value because the task is detached and may outlive those of the
// caller.
Task<> AiUsageStats::report(QString event, QString model, QJsonObject payload) {
    const AiTelemetryEventRequest told{.appVersion = session_.platform.version,
        .event = event,
        .modelVariant = model,
        .payload = payload,
        .platform = "android",  // the server's name for all platforms
        .scope = "general"};
    try {
        co_await session_.api.telemetryController().recordAiEvent(told);
    } catch (const std::exception &) {
        // statistics may be incomplete
    }
}
