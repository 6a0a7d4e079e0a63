#pragma once
#include "chat_message.h"
#include <functional>

/// A rough upper estimate of the number of tokens.
qint64 estimateTokens(std::string_view text);

/// Assumed length of a PDF whose pages could not be counted.
constexpr qint64 usualPages = 50;
/// Tokens of a message's attachments, given the cost of an image and of a page.
qint64 tokensOfAttachments(const ChatMessage &row, qint64 image, qint64 page);

/// The latest questions with their replies that fit into the budget. `cost` returns the tokens of a
/// message.
QList<ChatMessage> trimHistoryToBudget(const QList<ChatMessage> &rows, qint64 budget,
    const std::function<qint64(const ChatMessage &)> &cost);
