#include "quiz_reviews.h"
#include "core/waiting.h"
#include "data/http/api_failure.h"
#include "data/repositories/study_repository.h"
#include "data/repositories/word_repository.h"
#include "session.h"
#include <QUuid>

QuizReviews::QuizReviews(Session &session)
    : userId_(session.userId),
      outbox_(session.service<PendingReviewStore>()),
      quiz_(session.service<QuizRepository>()),
      words_(session.service<WordRepository>()),
      study_(session.service<StudyRepository>()) {
    connect(&outbox_, &PendingReviewStore::accepted, this, [this](const auto &answer) {
        for (const QuizReviewPtr &review : QList(all_)) {
            RecordReviewRequest &request = review->request;
            const bool isItsAnswer = answer.reviewId == request.reviewId ||
                answer.reviewId == timeOutReviewId(userId_, request);
            if (!review->failed || !isItsAnswer) continue;
            request.reviewId = answer.reviewId;
            accept(review, answer);
        }
    });
    // sending it again tells why
    connect(&outbox_, &PendingReviewStore::givenUp, this, [this](const QString &reviewId) {
        for (const QuizReviewPtr &review : QList(all_))
            if (review->failed && !review->refused && review->request.reviewId == reviewId)
                send(review);
    });
}

void QuizReviews::send(const QuizReviewPtr &review) {
    if (!all_.contains(review)) all_ += review;
    if (!review->request.reviewId) review->request.reviewId = newReviewId(*review);
    const bool isRetry = std::exchange(review->failed, false);
    // another device may have rated the word since
    if (isRetry && (!comparison_ || comparison_->settled())) comparison_ = fetchRatings();
    review->sending = deliver(review, isRetry);
}

void QuizReviews::hold(QuizReview review) {
    review.request.reviewId = newReviewId(review);
    outbox_.hold(review.request);
}

void QuizReviews::resend() {
    for (const QuizReviewPtr &review : QList(all_))
        if (review->failed && !review->refused) send(review);
    quiz_.sendPending(outbox_).detach();
}

Task<> QuizReviews::sent() {
    for (const QuizReviewPtr &review : QList(all_)) co_await *review->sending;
}

Task<> QuizReviews::sendPending() {
    co_await sent();
    co_await quiz_.sendPending(outbox_);
}

Task<> QuizReviews::deliver(QuizReviewPtr review, bool isRetry) {
    std::optional<RecordReviewResponse> answer;
    std::exception_ptr failure;
    try {
        answer = co_await save(review, isRetry);
    } catch (const ReviewSuperseded &) {
        if (all_.removeOne(review)) emit superseded(review);
        co_return;
    } catch (const std::exception &) { failure = std::current_exception(); }
    const bool counts = all_.contains(review);
    if (isNotFound(failure) && co_await isDeleted(review->request.wordId)) {
        all_.removeOne(review);
        if (counts) emit withdrawn(*review);
        co_return;
    }
    review->failed = bool(failure);
    review->refused = failure && !isReplayableIdentifiedReviewFailure(failure);
    if (!all_.contains(review)) co_return;
    if (answer) accept(review, *answer);
    else emit saveFailed(*review);
}

void QuizReviews::accept(const QuizReviewPtr &review, const RecordReviewResponse &answer) {
    const int mastered =
        answer.autoMastered - std::exchange(review->autoMastered, answer.autoMastered);
    review->failed = false;
    review->revision = answer.reviewId == review->request.reviewId ? answer.revision : std::nullopt;
    review->saved = Rating(review->request.quality);
    review->count = answer.progress.reviewCount;
    emit arrived(review, mastered);
}

Task<QuizDeckResponse> QuizReviews::compare() {
    comparison_ = fetchRatings();
    co_await *comparison_;
    co_return serverDeck_;
}

Task<> QuizReviews::fetchRatings() { serverDeck_ = co_await study_.quizDeck(); }

Task<bool> QuizReviews::isDeleted(QString wordId) {
    try {
        co_await words_.get(wordId);
    } catch (const std::exception &) { co_return isNotFound(std::current_exception()); }
    co_return false;
}

QString QuizReviews::newReviewId(const QuizReview &review) const {
    return review.timedOut ? timeOutReviewId(userId_, review.request)
                           : QUuid::createUuid().toString(QUuid::WithoutBraces);
}

/// Sends a new or changed rating. A word that was rated on another device keeps that rating, unless
/// only the time limit gave it.
Task<RecordReviewResponse> QuizReviews::save(QuizReviewPtr review, bool isRetry) {
    if (review->revision) co_return co_await change(review->request, *review->revision, isRetry);
    try {
        co_return co_await create(review->request);
    } catch (const ReviewSuperseded &) {}
    QStringList replaceable;
    if (isRetry) replaceable += *review->request.reviewId;  // it arrived, but not the response
    if (!review->timedOut) replaceable += timeOutReviewId(userId_, review->request);
    for (const QString &id : std::as_const(replaceable)) {
        RecordReviewRequest request = review->request;
        request.reviewId = id;
        try {
            const auto answer = co_await change(request, 1, isRetry);
            review->request = request;
            co_return answer;
        } catch (const std::exception &) {
            if (isReplayableIdentifiedReviewFailure(std::current_exception())) throw;
        }
    }
    throw ReviewSuperseded();
}

Task<RecordReviewResponse> QuizReviews::create(RecordReviewRequest request) {
    return outbox_.sendReview(
        request, [this](RecordReviewRequest each) { return sendUnlessRated(each); });
}

/// Waits for a running comparison. `PendingReviewStore` treats the rating as in flight meanwhile.
Task<RecordReviewResponse> QuizReviews::sendUnlessRated(RecordReviewRequest request) {
    if (const auto comparison = comparison_)
        co_await waitWithTimeout(*this, std::chrono::seconds(5), *comparison);
    // a rating of an earlier day counts for that one
    const bool isSameDay = localDateString(serverDeck_.studyDate.date()) == request.studyDate;
    if (isSameDay && serverDeck_.completedWordIds.contains(request.wordId))
        throw ReviewSuperseded();
    co_return co_await quiz_.review(request);
}

/// Whether the progress on the server results from this rating.
static bool isResultOf(const RecordReviewRequest &rating, const StudyProgressResponse &progress) {
    return progress.cardState == rating.cardState &&
        progress.learningSteps == rating.learningSteps &&
        progress.scheduledDays == rating.scheduledDays &&
        qFuzzyCompare(progress.stability, rating.stability) &&
        qFuzzyCompare(progress.difficulty, rating.difficulty);
}

/// Corrects a rating on the server. If the response to an earlier attempt was lost, the server
/// rejects the next one because of its revision. Sending the rating as a new one then returns the
/// current state without any change.
Task<RecordReviewResponse> QuizReviews::change(
    RecordReviewRequest request, qint64 replaces, bool isRetry) {
    std::exception_ptr failure;
    try {
        co_return co_await outbox_.sendCorrection(
            *request.reviewId, {replaces, request}, [this](QString id, CorrectReviewRequest each) {
                return quiz_.correctReview(each.expectedRevision, each.review, id);
            });
    } catch (const std::exception &) { failure = std::current_exception(); }
    if (isRetry && !isReplayableIdentifiedReviewFailure(failure) && !isNotFound(failure)) {
        const auto standing = co_await outbox_.sendReview(
            request, [this](RecordReviewRequest each) { return quiz_.review(each); });
        if (isResultOf(request, standing.progress)) co_return standing;
    }
    std::rethrow_exception(failure);
}
