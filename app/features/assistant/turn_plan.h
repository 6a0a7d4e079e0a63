#pragma once
#include "chat_turn.h"
#include "core/task.h"
#include "domain/assistant/chat_scope.h"

class Session;

/// How a question is to be answered.
struct TurnPlan {
    QString language = {};  // "ko", "en" or "ja"
    bool detailed = false;
    bool webSearch = false;  // the learner asked for it
    QString systemPrompt = {}, scopeBlock = {};
    QList<ChatToolDef> tools = {};
    QHash<QString, AttachmentContent> attachments = {};
};

/// A question that can't be asked at all. The code goes into its reply.
struct TurnRefused : std::runtime_error {
    explicit TurnRefused(const QString &code) : runtime_error(code.toStdString()) {}
};

/// Gets ready what the model is told beside the conversation, whose newest question is to be
/// answered.
Task<TurnPlan> planTurn(
    Session &session, ChatScope scope, QString sessionKey, QList<ChatMessage> rows);
/// Gives a new conversation its place in the list, and the name of what it is about.
Task<> introduceConversation(Session &session, ChatScope scope, QString sessionKey);
/// In which the assistant answers, unless a conversation began in another language.
QString replyLanguage(Session &session);
