#pragma once
#include "chat_turn.h"

/// How the assistant is to behave, whatever the conversation is about. `now` tells the learner's
/// date.
QString baseSystemPrompt(const QString &language, const QList<ChatToolDef> &tools, bool detailed,
    DateTime now, bool webSearch);
