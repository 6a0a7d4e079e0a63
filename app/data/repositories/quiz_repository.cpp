#include "quiz_repository.h"

static std::optional<Moment> momentOf(const std::optional<DateTime> &time) {
    return time ? std::optional(time->moment()) : std::nullopt;
}

static StudyProgress progressOf(const StudyProgressResponse &known) {
    return {
        .nextReview = known.nextReview.moment(),
        .intervalDays = known.intervalDays,
        .reviewCount = known.reviewCount,
        .lastReviewedAt = momentOf(known.lastReviewedAt),
        .stability = known.stability,
        .difficulty = known.difficulty,
        .elapsedDays = known.elapsedDays,
        .scheduledDays = known.scheduledDays,
        .learningSteps = known.learningSteps,
        .lapses = known.lapses,
        .cardState = CardState(known.cardState),
    };
}

RecordReviewRequest buildReview(const DueCard &card, QString cardType, Moment now, Rating rating,
    std::optional<ReviewSnapshot> snapshot) {
    const StudyProgress next = reviewCard(progressOf(card.progress), rating, now);
    return {
        .cardState = int(next.cardState),
        .cardType = cardType,
        .difficulty = next.difficulty,
        .easeFactor = 2.5,
        .elapsedDays = next.elapsedDays,
        .intervalDays = next.intervalDays,
        .lapses = next.lapses,
        .learningSteps = next.learningSteps,
        .nextReview = next.nextReview,
        .quality = int(rating),
        .scheduledDays = next.scheduledDays,
        .snapshot = snapshot,
        .stability = next.stability,
        .wordId = card.word.id,
    };
}

Task<QList<DueCard>> QuizRepository::newCards(int count) {
    if (count <= 0) co_return {};
    const auto pool = co_await api_.studyController().newPool(count, api_.language());
    const DateTime now = momentNow();
    QList<DueCard> cards;
    for (const WordResponse &word : pool.words)
        cards += {{.easeFactor = 2.5, .nextReview = now, .wordId = word.id}, word};
    co_return cards;
}

Task<RecordReviewResponse> QuizRepository::review(RecordReviewRequest review) {
    const auto answer = co_await api_.studyController().review(review);
    emit studied();
    co_return answer;
}

Task<RecordReviewResponse> QuizRepository::correctReview(
    qint64 expectedRevision, RecordReviewRequest review, QString reviewId) {
    const auto answer =
        co_await api_.studyController().correctReview(reviewId, {expectedRevision, review});
    emit studied();
    co_return answer;
}

Task<> QuizRepository::sendRest(PendingReviewStore &kept) {
    const bool heard =
        co_await kept.drainReviewsWith([this](RecordReviewRequest each) { return review(each); });
    if (heard)
        co_await kept.drainCorrectionsWith([this](QString id, CorrectReviewRequest each) {
            return correctReview(each.expectedRevision, each.review, id);
        });
}

Task<QList<ExampleChoice>> QuizRepository::distractorPool() {
    const auto answer =
        co_await api_.wordController().list("random", 200, "all", 0, api_.language());
    QList<ExampleChoice> choices;
    for (const WordResponse &word : answer.words)
        choices +=
            {word.id, word.term, word.reading, word.meaning, word.semanticCategory, word.jlptLevel};
    co_return choices;
}

Task<Keyed<QList<ExampleSentence>>> QuizRepository::examplesByEntry(QStringList entryIds) {
    entryIds.removeDuplicates();
    Keyed<QList<ExampleSentence>> sentences;
    if (entryIds.isEmpty()) co_return sentences;
    const auto answer = co_await api_.wordExampleController().batch1({entryIds});
    for (const auto &[entryId, examples] : answer.examplesByEntry.asKeyValueRange()) {
        auto &found = sentences[entryId];
        for (const WordExampleResponse &each : examples)
            found += {each.id, each.sentenceJa, each.sentenceReading, each.sentenceMeaning};
    }
    co_return sentences;
}
