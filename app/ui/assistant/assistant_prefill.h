#pragma once
#include "core/value.h"
#include "domain/assistant/chat_scope.h"

/// A question prepared by another page. Without one, only the subject of the conversation.
struct AssistantHandoff {
    VALUE(AssistantHandoff)
    QML_VALUE_TYPE(assistantHandoff)
    OPTIONAL(QString, question);
    ChatScope scope;
};

/// Holds a question until the assistant takes it. A newer one replaces it.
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
