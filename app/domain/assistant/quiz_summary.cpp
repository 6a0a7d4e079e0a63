#include "quiz_summary.h"

QuizMiss quizSummaryCard(const WordResponse &word, const std::optional<QString> &cardType,
    int quality, const std::optional<ReviewSnapshot> &snapshot) {
    QuizMiss card{
        .term = word.term, .reading = word.reading, .meaning = word.meaning, .quality = quality};
    const auto graded = [&](QuizCardKind kind, bool correct,
                            const std::optional<QString> &response) {
        card.cardKind = kind;
        card.outcome = correct ? QuizAnswerOutcome::correct : QuizAnswerOutcome::incorrect;
        card.response = response;
        return card;
    };
    if (snapshot && snapshot->example)
        return graded(QuizCardKind::Example, snapshot->example->picked == snapshot->example->answer,
            snapshot->example->picked);
    if (snapshot && snapshot->writing)
        return graded(
            QuizCardKind::Writing, snapshot->writing->correct, snapshot->writing->recognized);
    for (const auto kind : {QuizCardKind::Word, QuizCardKind::Example, QuizCardKind::Writing})
        if (cardType == wireName(kind)) card.cardKind = kind;
    if (card.cardKind == QuizCardKind::Word) card.outcome = QuizAnswerOutcome::selfRated;
    return card;
}

QuizSessionSummary summarizeQuizOutcomes(
    const QList<QuizMiss> &cards, const std::optional<QString> &date) {
    QuizSessionSummary summary{.total = int(cards.size()), .date = date};
    for (const QuizMiss &card : cards) {
        ++summary.outcomeCounts[size_t(card.outcome)];
        if (card.quality == 3 || card.quality == 4) ++summary.correct;
        else summary.misses += card;
    }
    return summary;
}
