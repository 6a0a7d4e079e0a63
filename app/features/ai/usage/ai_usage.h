#pragma once
#include "core/json/json.h"
#include "core/value.h"
#include <QMap>

/// A 64-bit integer, which QML only knows as a `real`.
#define COUNT(name)                           \
    Q_PROPERTY(double name MEMBER name FINAL) \
    FIELD_IN_CPP(name)                        \
    qint64 name

/// Usage statistics of the assistant. Providers don't always report each token count, so the
/// reports are counted as well.
struct AiUsage {
    VALUE(AiUsage)
    QML_VALUE_TYPE(aiUsage)
    using Counts = QMap<QString, int>;
    FIELD(int, version) = 2;
    COUNT(messagesSent) = 0;
    COUNT(requestCount) = 0;
    COUNT(inferenceCount) = 0;  // requests that returned a reply
    COUNT(totalInferenceMs) = 0;
    COUNT(inputTokens) = 0;
    COUNT(outputTokens) = 0;
    COUNT(cachedInputTokens) = 0;
    COUNT(cacheWriteInputTokens) = 0;
    COUNT(reasoningOutputTokens) = 0;
    COUNT(inputTokenReports) = 0;
    COUNT(outputTokenReports) = 0;
    COUNT(cachedInputTokenReports) = 0;
    COUNT(cacheWriteInputTokenReports) = 0;
    COUNT(reasoningOutputTokenReports) = 0;
    COUNT(errorCount) = 0;
    COUNT(cancelledCount) = 0;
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

#undef COUNT
