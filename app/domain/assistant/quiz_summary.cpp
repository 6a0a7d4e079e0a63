#include "quiz_summary.h"

static QuizAnswerOutcome gradeOf(bool correct) {
    return correct ? QuizAnswerOutcome::correct : QuizAnswerOutcome::incorrect;
}

QuizMiss quizSummaryCard(const WordResponse &word, const std::optional<QString> &cardType,
    int quality, const std::optional<ReviewSnapshot> &snapshot) {
    QuizMiss card{
        .term = word.term, .reading = word.reading, .meaning = word.meaning, .quality = quality};
    if (snapshot && snapshot->example) {
        card.cardKind = QuizCardKind::Example;
        card.response = snapshot->example->picked;
        card.outcome = gradeOf(card.response == snapshot->example->answer);
    } else if (snapshot && snapshot->writing) {
        card.cardKind = QuizCardKind::Writing;
        card.response = snapshot->writing->recognized;
        card.outcome = gradeOf(snapshot->writing->correct);
    } else {
        for (const auto kind : {QuizCardKind::Word, QuizCardKind::Example, QuizCardKind::Writing})
            if (cardType == wireName(kind)) card.cardKind = kind;
        if (card.cardKind == QuizCardKind::Word) card.outcome = QuizAnswerOutcome::selfRated;
    }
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
