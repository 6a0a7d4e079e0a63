#pragma once
#include "ai_usage.h"
#include "chat_turn.h"

class Session;

/// Counts what the assistant does on this device, in all and for each model. Learners who agree to
/// it tell the maker, too.
class AiUsageStats : public QObject {
    Q_OBJECT
public:
    explicit AiUsageStats(Session &session);
    const AiUsage &totals() const { return totals_; }
    // as "openai:gpt-6-luna"; "unassigned" for what was counted before there were models
    const QMap<QString, AiUsage> &byModel() const { return byModel_; }

    void recordMessageSent(AiModel model);
    void recordInferenceStarted(AiModel model);
    void recordInferenceDone(AiModel model, std::chrono::milliseconds time, const ChatUsage &usage);
    void recordInferenceError(AiModel model);
    void recordCancelled(AiModel model);
    void recordToolCallExecuted(AiModel model, const QString &tool);
    void recordToolCallFailed(AiModel model, const QString &tool);

signals:
    void changed();

private:
    void record(AiModel model, const char *event, const std::function<void(AiUsage &)> &count,
        QJsonObject payload = {});
    Task<> tell(QString event, QString model, QJsonObject payload);

    Session &session_;
    AiUsage totals_;
    QMap<QString, AiUsage> byModel_;
};
