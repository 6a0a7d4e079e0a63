#pragma once
#include "chat_message.h"
#include <functional>

/// Roughly how many tokens a text costs. Better too many than too few.
qint64 estimateTokens(std::string_view text);

/// The newest questions with all that belongs to them, as many as fit. `cost` measures one row.
QList<ChatMessage> trimHistoryToBudget(const QList<ChatMessage> &rows, qint64 budget, const std::function<qint64(const ChatMessage &)> &cost);
