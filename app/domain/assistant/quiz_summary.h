#pragma once
#include "data/api/study_cards.h"
#include "quiz_scope.h"

/// Derives the result from the stored card. The server did not always store `cardType`.
QuizMiss quizSummaryCard(const WordResponse &word, const std::optional<QString> &cardType,
    int quality, const std::optional<ReviewSnapshot> &snapshot);
inline QuizMiss quizHistorySummaryCard(const QuizHistoryCardResponse &card) {
    return quizSummaryCard(card.word, card.cardType, card.quality, card.snapshot);
}

QuizSessionSummary summarizeQuizOutcomes(
    const QList<QuizMiss> &cards, const std::optional<QString> &date);
