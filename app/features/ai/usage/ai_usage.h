#pragma once
#include "core/json/json.h"
#include "core/value.h"
#include <QMap>

/// Usage statistics of the assistant. Providers don't always report each token count, so the
/// reports are counted as well.
struct AiUsage {
    VALUE(AiUsage)
    QML_VALUE_TYPE(aiUsage)
    using Counts = QMap<QString, int>;
    FIELD(int, version) = 2;
    FIELD(qint64, messagesSent) = 0;
    FIELD(qint64, requestCount) = 0;
    FIELD(qint64, inferenceCount) = 0;  // requests that returned a reply
    FIELD(qint64, totalInferenceMs) = 0;
    FIELD(qint64, inputTokens) = 0;
    FIELD(qint64, outputTokens) = 0;
    FIELD(qint64, cachedInputTokens) = 0;
    FIELD(qint64, cacheWriteInputTokens) = 0;
    FIELD(qint64, reasoningOutputTokens) = 0;
    FIELD(qint64, inputTokenReports) = 0;
    FIELD(qint64, outputTokenReports) = 0;
    FIELD(qint64, cachedInputTokenReports) = 0;
    FIELD(qint64, cacheWriteInputTokenReports) = 0;
    FIELD(qint64, reasoningOutputTokenReports) = 0;
    FIELD(qint64, errorCount) = 0;
    FIELD(qint64, cancelledCount) = 0;
    FIELD(Counts, toolCalls);  // by tool name
    FIELD(Counts, toolFailures);

    qint64 avgInferenceMs() const {
        return inferenceCount ? qRound64(double(totalInferenceMs) / double(inferenceCount)) : 0;
    }
    bool hasActivity() const;
    /// Tool names by descending usage.
    QStringList topTools() const;
    /// Invalid values become 0.
    static AiUsage read(const Json &json);
};
