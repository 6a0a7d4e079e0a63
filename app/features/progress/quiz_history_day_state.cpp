#include "quiz_history_day_state.h"
#include "domain/assistant/quiz_summary.h"

QuizSessionReportStats QuizHistoryDayState::report() const {
    const auto rated = [this](int quality) {
        return int(std::ranges::count(day.cards, quality, &QuizHistoryCardResponse::quality));
    };
    return {.reviewCount = std::clamp(total() - day.newCount, 0, total()),
        .newCount = day.newCount,
        .againCount = rated(1),
        .hardCount = rated(2),
        .goodCount = rated(3),
        .easyCount = rated(4),
        .masteredInSessionCount = day.masteredInSessionCount};
}

QList<QuizHistoryCardResponse> QuizHistoryDayState::missed() const {
    QList<QuizHistoryCardResponse> cards = day.cards;
    cards.removeIf(
        [](const QuizHistoryCardResponse &card) { return card.quality != 1 && card.quality != 2; });
    return cards;
}

QuizSessionSummary buildHistorySummary(
    const QList<QuizHistoryCardResponse> &cards, const QString &date) {
    QList<QuizMiss> outcomes;
    for (const QuizHistoryCardResponse &card : cards) outcomes += quizHistorySummaryCard(card);
    return summarizeQuizOutcomes(outcomes, date);
}
