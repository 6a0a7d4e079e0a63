#pragma once
#include "core/task.h"
#include "domain/assistant/chat_scope.h"
#include "features/ai/chat/chat_turn.h"

class Session;

/// Everything that is needed for answering a question, besides the messages.
struct TurnPlan {
    QString language = {};  // "ko", "en" or "ja"
    bool detailed = false;
    bool webSearch = false;  // requested by the learner
    QString systemPrompt = {}, scopeBlock = {};
    QList<ChatToolDef> tools = {};
    QHash<QString, AttachmentContent> attachments = {};
};

/// The question can't be sent. The message is the error code for the reply.
struct TurnRefused : std::runtime_error {
    explicit TurnRefused(const QString &code) : runtime_error(code.toStdString()) {}
};

/// Prepares the answer to the latest question.
Task<TurnPlan> planTurn(
    Session &session, ChatScope scope, QString sessionKey, QList<ChatMessage> rows);
/// Adds a new conversation to the list, with an initial title.
Task<> introduceConversation(Session &session, ChatScope scope, QString sessionKey);
/// The language for new conversations. Existing ones keep theirs.
QString replyLanguage(Session &session);
