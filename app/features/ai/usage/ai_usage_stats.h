#pragma once
#include "ai_usage.h"
#include "features/ai/chat/chat_turn.h"

class Session;

/// The key of what was recorded before models could be selected.
inline const QString unassignedModel = "unassigned";

/// Usage statistics of a learner on this device, in total and by model. With the learner's consent
/// they are also sent to the server.
class AiUsageStats : public QObject {
    Q_OBJECT
public:
    explicit AiUsageStats(Session &session);
    const AiUsage &totals() const { return totals_; }
    // by keys such as "openai:gpt-6-luna"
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
    Task<> report(QString event, QString model, QJsonObject payload);

    Session &session_;
    const QString key_;
    AiUsage totals_;
    QMap<QString, AiUsage> byModel_;
};
