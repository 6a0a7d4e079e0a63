#include "review_post.h"
#include "session.h"

ReviewPost::ReviewPost(Session &session) : outbox_(session.the<PendingReviewStore>()), quiz_(session.the<QuizRepository>()) {}

Task<RecordReviewResponse> ReviewPost::send(RecordReviewRequest review, std::optional<qint64> replaces) {
    const QString id = review.reviewId.value();
    std::exception_ptr failure;
    try {
        if (!replaces) co_return co_await outbox_.sendReview(review, [this](RecordReviewRequest each) { return quiz_.review(each); });
        co_await outbox_.addCorrection(id, *replaces, review);
        const auto answer = co_await quiz_.correctReview(*replaces, review, id);
        outbox_.removeCorrection(id, *replaces, review).start();
        co_return answer;
    } catch (const std::exception &) {
        failure = std::current_exception();
    }
    if (!isReplayableIdentifiedReviewFailure(failure)) (replaces ? outbox_.removeCorrection(id, *replaces, review) : outbox_.remove(review)).start();
    std::rethrow_exception(failure);
}

Task<> ReviewPost::sendRest() {
    co_await outbox_.drainReviewsWith([this](RecordReviewRequest each) { return quiz_.review(each); });
    co_await outbox_.drainCorrectionsWith([this](QString id, CorrectReviewRequest each) { return quiz_.correctReview(each.expectedRevision, each.review, id); });
}
