#pragma once
#include "core/date_time.h"
#include "domain/assistant/quiz_scope.h"
#include "features/assistant/tools/chat_refs.h"

struct QuizHistoryDetailResponse;
struct WordbookResponse;
struct WordResponse;

// Builds the parts of a prompt that describe words, wordbooks and quizzes. User data is shortened
// and clearly marked as data.

/// Removes line breaks and angle brackets, and truncates the text.
QString sanitizeForPrompt(const QString &text, int most);
/// Such as "again", or empty.
QString ratingWord(int quality);
/// Such as "2026-03-07".
QString dateOf(const DateTime &time);

QuizSessionSummary summaryOf(const QuizHistoryDetailResponse &session);

QString wordbookListBlock(
    QList<WordbookResponse> own, QList<WordbookResponse> subscribed, ChatRefTable &refs);
QString wordbookContextBlock(const WordbookResponse &wordbook, const QList<WordResponse> &words,
    bool owned, ChatRefTable &refs);
QString wordContextBlock(const WordResponse &word, const QList<WordbookResponse> &wordbooks,
    bool owned, ChatRefTable &refs);

/// Describes a quiz card, or without a word the results of the session.
QString quizContextBlock(const QuizScope &quiz, const std::optional<WordResponse> &word,
    ChatRefTable &refs, bool reportInstructions = true);
QString quizSessionSeedBlock(const QuizHistoryDetailResponse &session, const QString &ref);
QString quizSessionDetailBlock(const QuizHistoryDetailResponse &session);
/// The only context for a web search about the card.
QString quizWebSearchCardBlock(const QuizScope &quiz);
