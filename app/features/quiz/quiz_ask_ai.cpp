#include "quiz_ask_ai.h"
#include "domain/assistant/quiz_summary.h"

static std::optional<QuizCardAnswer> storedAnswer(const QuizMiss &card) {
    return card.answered() ? std::optional(QuizCardAnswer{.response = card.response.value_or(""),
                                 .correct = card.outcome == QuizAnswerOutcome::correct})
                           : std::nullopt;
}

static QuizCardSnapshot earlierSnapshot(
    const QuizHistoryCardResponse &card, std::optional<QuizCardKind> kind) {
    if (card.snapshot && card.snapshot->example) {
        const ExampleSnapshot &asked = *card.snapshot->example;
        ExampleCardSnapshot shown{.sentence = asked.sentence, .answer = asked.maskTarget};
        for (const QString &choice : asked.choices)
            if (choice != asked.answer) shown.distractors += {.term = choice, .reading = ""};
        return shown;
    }
    if (kind == QuizCardKind::Word) return WordCardSnapshot();
    if (kind == QuizCardKind::Writing) return WritingCardSnapshot();
    if (kind == QuizCardKind::Example) return UnrecordedExampleCardSnapshot();
    return UnknownQuizCardSnapshot();
}

static QuizCardSnapshot snapshotOf(const QuizCard &card) {
    if (!card.quiz)
        return card.cardType == QuizCardKind::Writing ? QuizCardSnapshot(WritingCardSnapshot())
                                                      : WordCardSnapshot();
    ExampleCardSnapshot shown{.sentence = card.quiz->example.sentence,
        .sentenceReading = card.quiz->example.reading,
        .sentenceMeaning = card.quiz->example.meaning,
        .answer = card.quiz->maskTarget};
    for (const ExampleChoice &choice : card.quiz->distractors)
        shown.distractors += {.term = choice.term, .reading = choice.reading};
    return shown;
}

static QuizMiss summaryOf(const QuizSessionState &state, int index) {
    const QuizCard &card = state.cards[index];
    const auto answer = state.answers.find(index);
    return quizSummaryCard(card.dueCard.word, wireName(card.cardType), int(state.ratings[index]),
        answer == state.answers.end() ? std::nullopt : std::optional(*answer));
}

static std::optional<QuizCardAnswer> liveAnswer(const QuizSessionState &state) {
    if (state.writingVerdict)
        return QuizCardAnswer{.response = state.writingVerdict->recognized.value_or(""),
            .correct = state.writingVerdict->correct};
    if (state.selectedTerm)
        return QuizCardAnswer{.response = *state.selectedTerm,
            .correct = state.selectedTerm == state.current()->quiz->answer.term};
    return storedAnswer(summaryOf(state, state.index));
}

static std::optional<QuizSessionSummary> summaryOf(const QuizSessionState &state) {
    QList<QuizMiss> cards;
    for (const QuizHistoryCardResponse &card : state.day.priorCards)
        cards += quizHistorySummaryCard(card);
    for (const int index : state.ratings.keys()) cards += summaryOf(state, index);
    return cards.isEmpty() ? std::nullopt
                           : std::optional(summarizeQuizOutcomes(cards, state.day.studyDate));
}

std::optional<QuizScope> buildQuizAskAiScope(const QuizSessionState &state) {
    if (state.cards.isEmpty() && !state.day.dailyGoalReached) return {};
    QuizScope scope{.sessionId = "quiz", .studyDate = state.day.studyDate};
    const auto isAbout = [&](const WordResponse &word) {
        scope.wordId = word.id;
        scope.term = word.term;
        scope.reading = word.reading;
    };
    if (const auto *card = state.currentPrior()) {
        const QuizMiss outcome = quizHistorySummaryCard(*card);
        isAbout(card->word);
        scope.rating = card->quality;
        scope.attempted = true;
        scope.answer = storedAnswer(outcome);
        scope.snapshot = earlierSnapshot(*card, outcome.cardKind);
    } else if (const QuizCard *card = state.current()) {
        isAbout(card->dueCard.word);
        if (state.currentRating()) scope.rating = int(state.currentRating());
        scope.attempted = state.canAskAi();
        scope.answer = liveAnswer(state);
        scope.snapshot = snapshotOf(*card);
    } else scope.summary = summaryOf(state);
    return scope;
}
