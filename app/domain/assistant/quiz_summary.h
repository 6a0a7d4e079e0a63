#pragma once
#include "data/api/study_cards.h"
#include "quiz_scope.h"

/// How a card was answered, by what was kept of it. The card type is the server's, which did not
/// always record it.
QuizMiss quizSummaryCard(const WordResponse &word, const std::optional<QString> &cardType,
    int quality, const std::optional<ReviewSnapshot> &snapshot);
inline QuizMiss quizHistorySummaryCard(const QuizHistoryCardResponse &card) {
    return quizSummaryCard(card.word, card.cardType, card.quality, card.snapshot);
}

QuizSessionSummary summarizeQuizOutcomes(
    const QList<QuizMiss> &cards, const std::optional<QString> &date);
