#include "quiz_reviews.h"
#include "session.h"

QuizReviews::QuizReviews(Session &session) : outbox_(session.the<PendingReviewStore>()), quiz_(session.the<QuizRepository>()) {}

void QuizReviews::send(const QuizReviewPtr &review) {
    if (!all_.contains(review)) all_ += review;
    const bool again = std::exchange(review->failed, false);
    review->sending = deliver(review, again);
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
    co_await quiz_.sendRest(outbox_);
}

Task<> QuizReviews::deliver(QuizReviewPtr review, bool again) {
    std::optional<RecordReviewResponse> answer;
    try {
        answer = co_await (review->revision ? change(review->request, *review->revision, again) : create(review->request));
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

Task<RecordReviewResponse> QuizReviews::create(RecordReviewRequest request) {
    return outbox_.sendReview(request, [this](RecordReviewRequest each) { return quiz_.review(each); });
}

/// Whether a rating made this of its word.
static bool cameOf(const RecordReviewRequest &rating, const StudyProgressResponse &progress) {
    return progress.cardState == rating.cardState && progress.learningSteps == rating.learningSteps && progress.scheduledDays == rating.scheduledDays
        && qFuzzyCompare(progress.stability, rating.stability) && qFuzzyCompare(progress.difficulty, rating.difficulty);
}

/// The rating replaces the one that the server has under the same identifier. When the answer to an earlier attempt was lost, the server
/// refuses the next, since it has this very rating already: it tells so when the rating is sent like a new one, which changes nothing.
Task<RecordReviewResponse> QuizReviews::change(RecordReviewRequest request, qint64 replaces, bool again) {
    std::exception_ptr failure;
    try {
        co_return co_await outbox_.sendCorrection(*request.reviewId, {replaces, request}, [this](QString id, CorrectReviewRequest each) {
            return quiz_.correctReview(each.expectedRevision, each.review, id);
        });
    } catch (const std::exception &) {
        failure = std::current_exception();
    }
    if (again && !isReplayableIdentifiedReviewFailure(failure)) {
        const auto standing = co_await create(request);
        if (cameOf(request, standing.progress)) co_return standing;
    }
    std::rethrow_exception(failure);
}
