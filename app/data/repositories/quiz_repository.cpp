#include "quiz_repository.h"
#include "core/convert.h"
#include "data/api/examples_api.h"
#include "data/api/study_cards.h"
#include "data/api/words_api.h"
#include <QUuid>

DueCard newCard(const WordResponse &word) {
    return {{.easeFactor = 2.5, .nextReview = momentNow(), .wordId = word.id}, word};
}

QString timeOutReviewId(const QString &userId, const RecordReviewRequest &review) {
    const QString card = userId + '/' + review.studyDate.value_or("") + '/' + review.wordId;
    QUuid id = QUuid::createUuidV5(QUuid(), card);
    id.data3 = (id.data3 & 0x0fff) | 0x4000;  // IDs of ratings are of version 4
    return id.toString(QUuid::WithoutBraces);
}

Task<QList<DueCard>> QuizRepository::due(int limit) {
    co_return (co_await api_.studyController().due(limit, api_.language())).cards;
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
    emit studied(review.studyDate.value_or(""));
    if (answer.reviewId && answer.reviewId != review.reviewId) throw ReviewSuperseded();
    co_return answer;
}

Task<RecordReviewResponse> QuizRepository::correctReview(
    qint64 expectedRevision, RecordReviewRequest review, QString reviewId) {
    const auto answer =
        co_await api_.studyController().correctReview(reviewId, {expectedRevision, review});
    emit studied(review.studyDate.value_or(""));
    co_return answer;
}

Task<> QuizRepository::sendPending(PendingReviewStore &kept) {
    const bool heard =
        co_await kept.drainReviewsWith([this, userId = kept.userId](RecordReviewRequest each) {
            return reviewLate(each, userId);
        });
    if (heard)
        co_await kept.drainCorrectionsWith([this](QString id, CorrectReviewRequest each) {
            return correctReview(each.expectedRevision, each.review, id);
        });
}

Task<RecordReviewResponse> QuizRepository::reviewLate(RecordReviewRequest review, QString userId) {
    try {
        co_return co_await this->review(review);
    } catch (const ReviewSuperseded &) {}
    co_return co_await replaceTimeOut(review, timeOutReviewId(userId, review));
}

Task<RecordReviewResponse> QuizRepository::replaceTimeOut(
    RecordReviewRequest review, QString timeOutId) {
    if (review.reviewId == timeOutId) throw ReviewSuperseded();
    review.reviewId = timeOutId;
    try {
        co_return co_await correctReview(1, review, timeOutId);
    } catch (const std::exception &) {
        if (isReplayableIdentifiedReviewFailure(std::current_exception())) throw;
    }
    throw ReviewSuperseded();
}

Task<QList<ExampleChoice>> QuizRepository::distractorPool() {
    const auto answer =
        co_await api_.wordController().list("random", 200, "all", 0, api_.language());
    QList<ExampleChoice> choices;
    for (const WordResponse &word : answer.words) choices += convert<ExampleChoice>(word);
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
