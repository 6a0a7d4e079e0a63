#include "quiz_repository.h"
#include "data/api/examples_api.h"
#include "data/api/words_api.h"

ExampleChoice choiceOf(const WordResponse &word) {
    return {.id = word.id,
        .term = word.term,
        .reading = word.reading,
        .meaning = word.meaning,
        .semanticCategory = word.semanticCategory,
        .jlptLevel = word.jlptLevel};
}

DueCard newCard(const WordResponse &word) {
    return {{.easeFactor = 2.5, .nextReview = momentNow(), .wordId = word.id}, word};
}

Task<QList<DueCard>> QuizRepository::newCards(int count) {
    if (count <= 0) co_return {};
    const auto pool = co_await api_.studyController().newPool(count, api_.language());
    QList<DueCard> cards;
    for (const WordResponse &word : pool.words) cards += newCard(word);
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

/// The deck of the day with the words that were rated. Empty if it can't be loaded.
Task<QuizDeckResponse> QuizRepository::ratedToday() {
    try {
        co_return co_await api_.studyController().getQuizDeck(api_.language());
    } catch (const std::exception &) { co_return {}; }
}

Task<RecordReviewResponse> QuizRepository::reviewUnlessRated(
    RecordReviewRequest review, QuizDeckResponse deck) {
    const bool isToday = review.studyDate == localDateString(deck.studyDate.date());
    if (isToday && deck.completedWordIds.contains(review.wordId)) throw ReviewSuperseded();
    co_return co_await this->review(review);
}

Task<> QuizRepository::sendPending(PendingReviewStore &kept) {
    QuizDeckResponse deck;
    if (!kept.load().isEmpty()) deck = co_await ratedToday();
    const bool heard = co_await kept.drainReviewsWith(
        [this, deck](RecordReviewRequest each) { return reviewUnlessRated(each, deck); });
    if (heard)
        co_await kept.drainCorrectionsWith([this](QString id, CorrectReviewRequest each) {
            return correctReview(each.expectedRevision, each.review, id);
        });
}

Task<QList<ExampleChoice>> QuizRepository::distractorPool() {
    const auto answer =
        co_await api_.wordController().list("random", 200, "all", 0, api_.language());
    QList<ExampleChoice> choices;
    for (const WordResponse &word : answer.words) choices += choiceOf(word);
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
            found += {.id = each.id,
                .sentence = each.sentenceJa,
                .reading = each.sentenceReading,
                .meaning = each.sentenceMeaning};
    }
    co_return sentences;
}
