#include "quiz_reviews.h"
#include "session.h"

QuizReviews::QuizReviews(Session &session) : outbox_(session.the<PendingReviewStore>()), quiz_(session.the<QuizRepository>()) {}

void QuizReviews::send(const QuizReviewPtr &review) {
    if (!all_.contains(review)) all_ += review;
    review->failed = false;
    review->sending = deliver(review);
}

void QuizReviews::resend() {
    for (const QuizReviewPtr &review : QList(all_))
        if (review->failed && !review->refused) send(review);
}

Task<> QuizReviews::sent() {
    for (const QuizReviewPtr &review : QList(all_)) co_await *review->sending;
}

Task<> QuizReviews::sendRest() {
    co_await sent();
    co_await outbox_.drainReviewsWith([this](RecordReviewRequest each) { return quiz_.review(each); });
    co_await outbox_.drainCorrectionsWith([this](QString id, CorrectReviewRequest each) { return quiz_.correctReview(each.expectedRevision, each.review, id); });
}

Task<> QuizReviews::deliver(QuizReviewPtr review) {
    std::optional<RecordReviewResponse> answer;
    try {
        answer = co_await post(review->request, review->revision);
    } catch (const std::exception &) {
        review->failed = true;
        review->refused = !isReplayableIdentifiedReviewFailure(std::current_exception());
    }
    if (!all_.contains(review)) co_return;
    if (!answer) co_return emit missed(*review);
    const int mastered = answer->autoMastered - std::exchange(review->autoMastered, answer->autoMastered);
    review->revision = answer->reviewId == review->request.reviewId ? answer->revision : std::nullopt;
    review->saved = Rating(review->request.quality);
    emit arrived(*review, mastered);
}

/// With a revision, the rating replaces the one that the server has under the same identifier.
Task<RecordReviewResponse> QuizReviews::post(RecordReviewRequest request, std::optional<qint64> replaces) {
    const QString id = request.reviewId.value();
    std::exception_ptr failure;
    try {
        if (!replaces) co_return co_await outbox_.sendReview(request, [this](RecordReviewRequest each) { return quiz_.review(each); });
        co_await outbox_.addCorrection(id, *replaces, request);
        const auto answer = co_await quiz_.correctReview(*replaces, request, id);
        outbox_.removeCorrection(id, *replaces, request).start();
        co_return answer;
    } catch (const std::exception &) {
        failure = std::current_exception();
    }
    if (!isReplayableIdentifiedReviewFailure(failure)) (replaces ? outbox_.removeCorrection(id, *replaces, request) : outbox_.remove(request)).start();
    std::rethrow_exception(failure);
}
