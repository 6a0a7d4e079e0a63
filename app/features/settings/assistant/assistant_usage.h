#pragma once
#include "core/view_model.h"
#include "features/ai/usage/ai_usage_stats.h"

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
    FIELD(bool, any) = false;  // whether there are any statistics
    FIELD(QStringList, models);
    FIELD(QString, model);  // filter; empty for all
    // includes old statistics without model, which are incomplete
    FIELD(bool, partial) = false;
    FIELD(AiUsage, usage);
    FIELD(int, avgInferenceMs) = 0;
    FIELD(QList<ToolUsage>, tools);  // by descending usage
};

/// Usage statistics of the assistant on this device.
class AssistantUsage : public ViewModel {
    VIEW_MODEL(AssistantUsageState)
    Q_PROPERTY(QString unassignedModel MEMBER unassigned_ CONSTANT FINAL)
public:
    explicit AssistantUsage(Session &session);
    Q_INVOKABLE void show(const QString &model);

private:
    AiUsageStats &stats_;
    const QString unassigned_ = unassignedModel;
};
