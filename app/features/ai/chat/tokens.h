#pragma once
#include "chat_message.h"
#include <functional>

/// Roughly how many tokens a text costs. Better too many than too few.
qint64 estimateTokens(std::string_view text);

/// How many pages a PDF is taken to have when nobody has counted them.
constexpr qint64 usualPages = 50;
/// What the attachments of a row cost where a picture, or a page, costs so much.
qint64 tokensOfAttachments(const ChatMessage &row, qint64 image, qint64 page);

/// The newest questions with all that belongs to them, as many as fit. `cost` measures one row.
QList<ChatMessage> trimHistoryToBudget(const QList<ChatMessage> &rows, qint64 budget,
    const std::function<qint64(const ChatMessage &)> &cost);
