#pragma once
#include "data/api/reviews_api.h"
#include "persistent_queue.h"

/// A changed rating that the server has yet to hear of.
struct PendingCorrection {
    VALUE(PendingCorrection)
    FIELD(QString, reviewId);
    FIELD(CorrectReviewRequest, request);
};

/// The learner signs out, has left or begins anew: nothing may be sent in the name of this account.
struct ReviewAccountInactive : std::runtime_error {
    ReviewAccountInactive() : runtime_error("Review account is no longer active") {}
};

/// Another device has rated the same word: a review that fails with this is never sent.
struct ReviewSuperseded : std::runtime_error {
    ReviewSuperseded() : runtime_error("Another device has rated this word") {}
};

/// Whether a review must be sent again after this failure: always, unless the server itself refuses
/// it for good or another has superseded it.
bool isReplayableIdentifiedReviewFailure(std::exception_ptr failure);
/// The same for a review without an identifier. The server would count it twice, so it must not
/// have arrived.
bool isReplayableReviewFailure(std::exception_ptr failure);

/// Removes what versions of long ago kept of ratings, without saying whose they were.
inline Task<bool> forgetProvisionalRatings(Preferences &preferences) {
    return preferences.remove("quelta_provisional_word_ratings_v1");
}

/// Keeps the ratings of one learner on this device until the server has them.
class PendingReviewStore : public QObject {
public:
    using SendReview = std::function<Task<RecordReviewResponse>(RecordReviewRequest record)>;
    using SendCorrection =
        std::function<Task<RecordReviewResponse>(QString reviewId, CorrectReviewRequest request)>;

    /// While the learner is not active, nothing is read, changed or sent, and whoever wants to keep
    /// something is refused.
    PendingReviewStore(
        Preferences &preferences, const QString &userId,
        std::function<bool()> isActive = [] { return true; });

    /// These end when the change is safe on the disk. What a full disk refuses is kept and sent
    /// until the program ends.
    Task<> add(RecordReviewRequest record);
    Task<> remove(RecordReviewRequest record);
    Task<> addCorrection(QString reviewId, qint64 expectedRevision, RecordReviewRequest record);
    Task<> removeCorrection(QString reviewId, qint64 expectedRevision, RecordReviewRequest record);

    QList<RecordReviewRequest> load() const;
    QList<PendingCorrection> loadCorrections() const;

    /// Keeps a review, sends it, and forgets it when it has arrived or is refused. Whoever sends
    /// the same review meanwhile gets the same answer.
    Task<RecordReviewResponse> sendReview(RecordReviewRequest record, SendReview send);
    Task<RecordReviewResponse> sendCorrection(
        QString reviewId, CorrectReviewRequest request, SendCorrection send);
    /// Sends all that is kept, one after another. What fails stays for the next time, unless the
    /// server refuses it. Gives whether anybody answers: after the first silence the others aren't
    /// tried.
    Task<bool> drainReviewsWith(SendReview send);
    Task<bool> drainCorrectionsWith(SendCorrection send);
    bool isEmpty() const { return load().isEmpty() && loadCorrections().isEmpty(); }
    /// Forgets all that the server doesn't have yet.
    Task<> clear();
    /// The same after work at whose end the server must have no rating: what is on its way arrives
    /// before it, and nothing leaves meanwhile.
    Task<> clearAfter(std::function<Task<>()> work);

private:
    using Send = std::function<Task<RecordReviewResponse>()>;
    Task<RecordReviewResponse> sendOnce(
        PersistentQueue &list, const QString &text, const Send &send);
    Task<RecordReviewResponse> deliver(PersistentQueue *list, QString text, Send send);
    Task<bool> drain(SendReview send);
    void forgetCorrectionsOf(const QString &reviewId);

    PersistentQueue reviews_, corrections_;  // each text is the JSON of one
    const std::function<bool()> isActive_;
    QHash<QString, Task<RecordReviewResponse>> inFlight_;
    bool held_ = false;
    std::optional<Task<bool>> runningDrain_;
};
