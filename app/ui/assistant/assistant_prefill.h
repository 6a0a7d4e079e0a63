#pragma once
#include "core/value.h"
#include "domain/assistant/chat_scope.h"

/// A question for the assistant that another screen has prepared. Without one, only what to talk
/// about.
struct AssistantHandoff {
    VALUE(AssistantHandoff)
    QML_VALUE_TYPE(assistantHandoff)
    OPTIONAL(QString, question);
    ChatScope scope;
};

/// Keeps what was handed to the assistant until the assistant takes it. A newer hand-off replaces
/// an older one.
class AssistantPrefill : public QObject {
    Q_OBJECT
public:
    void offer(AssistantHandoff handoff);
    std::optional<AssistantHandoff> take() { return std::exchange(pending_, std::nullopt); }

signals:
    void offered();

private:
    std::optional<AssistantHandoff> pending_;
};
