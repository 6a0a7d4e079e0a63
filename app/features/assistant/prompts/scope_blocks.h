#pragma once
#include "chat_refs.h"
#include "data/api/study_cards.h"
#include "data/api/wordbooks_api.h"
#include "domain/assistant/quiz_scope.h"

// What the model is told of the things that a conversation is about. What the learner wrote goes in
// as data, and short.

/// On one line, without angle brackets, and cut after so many characters.
QString sanitizeForPrompt(const QString &text, int most);
/// As "again", or an empty text.
QString ratingWord(int quality);
/// "2026-03-07"
QString dateOf(const DateTime &time);

QuizSessionSummary summaryOf(const QuizHistoryDetailResponse &session);

QString wordbookListBlock(
    QList<WordbookResponse> own, QList<WordbookResponse> subscribed, ChatRefTable &refs);
QString wordbookContextBlock(const WordbookResponse &wordbook, const QList<WordResponse> &words,
    bool owned, ChatRefTable &refs);
QString wordContextBlock(const WordResponse &word, const QList<WordbookResponse> &wordbooks,
    bool owned, ChatRefTable &refs);

/// A card of a quiz, or without a word the results of all its cards.
QString quizContextBlock(const QuizScope &quiz, const std::optional<WordResponse> &word,
    ChatRefTable &refs, bool reportInstructions = true);
QString quizSessionSeedBlock(const QuizHistoryDetailResponse &session, const QString &ref);
QString quizSessionDetailBlock(const QuizHistoryDetailResponse &session);
/// For a search on the web, which is told nothing else of the card.
QString quizWebSearchCardBlock(const QuizScope &quiz);
