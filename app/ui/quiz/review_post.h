#pragma once
#include "data/local/pending_review_store.h"
#include "data/repositories/quiz_repository.h"

class Session;

/// Brings the learner's ratings to the server, now or another day. None is lost unless the server itself refuses it.
class ReviewPost : public QObject {
public:
    explicit ReviewPost(Session &session);
    /// Sends a rating. With a revision it replaces the rating that the server has under the same identifier.
    Task<RecordReviewResponse> send(RecordReviewRequest review, std::optional<qint64> replaces = {});
    /// Sends what was left over.
    Task<> sendRest();

private:
    PendingReviewStore &outbox_;
    QuizRepository &quiz_;
};
