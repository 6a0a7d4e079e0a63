#pragma once
#include "ai_usage.h"
#include "core/view_model.h"

class AiUsageStats;
class Session;

struct ToolUsage {
    VALUE(ToolUsage)
    QML_VALUE_TYPE(toolUsage)
    FIELD(QString, name);
    FIELD(int, calls) = 0;
    FIELD(int, failures) = 0;
};

struct AssistantUsageState {
    VALUE(AssistantUsageState)
    QML_VALUE_TYPE(assistantUsageState)
    FIELD(bool, any) = false;  // something was ever counted
    FIELD(QStringList, models);
    FIELD(QString, model);  // whose figures are shown; empty: those of all
    // some of it was counted before there were models, with fewer figures
    FIELD(bool, partial) = false;
    FIELD(AiUsage, usage);
    FIELD(int, avgInferenceMs) = 0;
    FIELD(QList<ToolUsage>, tools);  // the most used first
};

/// What the assistant has used on this device.
class AssistantUsage : public ViewModel {
    VIEW_MODEL(AssistantUsageState)
public:
    explicit AssistantUsage(Session &session);
    Q_INVOKABLE void show(const QString &model);

private:
    AiUsageStats &stats_;
};
