#pragma once
#include "features/ai/chat/chat_turn.h"

/// General instructions for the model. `now` determines the learner's date.
QString baseSystemPrompt(const QString &language, const QList<ChatToolDef> &tools, bool detailed,
    DateTime now, bool webSearch);
