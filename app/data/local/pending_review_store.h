#pragma once
#include "data/api/reviews_api.h"
#include "persistent_queue.h"

/// A correction of a rating that hasn't been sent yet.
struct PendingCorrection {
    VALUE(PendingCorrection)
    FIELD(QString, reviewId);
    FIELD(CorrectReviewRequest, request);
};

/// The account is signing out, signed out or being reset, so that no reviews may be sent.
struct ReviewAccountInactive : std::runtime_error {
    ReviewAccountInactive() : runtime_error("Review account is no longer active") {}
};

/// Another device has rated the same word since, so this review is discarded.
struct ReviewSuperseded : std::runtime_error {
    ReviewSuperseded() : runtime_error("Another device has rated this word") {}
};

/// Whether to retry a review after this failure: yes, unless the server rejected it for good or it
/// was superseded.
bool isReplayableIdentifiedReviewFailure(std::exception_ptr failure);
/// The same for a review without an ID. The server can't detect duplicates of those, so it must not
/// have arrived.
bool isReplayableReviewFailure(std::exception_ptr failure);

/// Deletes data of early versions, which isn't associated with a user.
inline Task<bool> forgetProvisionalRatings(Preferences &preferences) {
    return preferences.remove("quelta_provisional_word_ratings_v1");
}

/// The outbox of reviews: stores the ratings of a user until the server has them.
class PendingReviewStore : public QObject {
    Q_OBJECT
public:
    using SendReview = std::function<Task<RecordReviewResponse>(RecordReviewRequest record)>;
    using SendCorrection =
        std::function<Task<RecordReviewResponse>(QString reviewId, CorrectReviewRequest request)>;

    /// While `isActive` returns false, nothing is read, changed or sent, and sending throws.
    PendingReviewStore(
        Preferences &preferences, const QString &userId,
        std::function<bool()> isActive = [] { return true; });

    const QString userId;

    /// Stores the rating of an answer whose card isn't completed, instead of the previous one. It
    /// is sent after `release`, or by the next start of the program.
    void hold(const std::optional<RecordReviewRequest> &record);
    bool release() { return !std::exchange(held_, {}).isEmpty(); }

    /// The unsent entries, the oldest first. They are in memory.
    QList<RecordReviewRequest> load() const;
    QList<PendingCorrection> loadCorrections() const;

    /// Stores a review, sends it, and removes it once the server has accepted or rejected it. On a
    /// full disk, it is only stored in memory.
    /// Concurrent calls with the same review share one request.
    Task<RecordReviewResponse> sendReview(RecordReviewRequest record, SendReview send);
    Task<RecordReviewResponse> sendCorrection(
        QString reviewId, CorrectReviewRequest request, SendCorrection send);
    /// Sends all stored entries in order. Failed ones stay, unless the server rejects them. Stops
    /// and returns false when the server doesn't respond.
    Task<bool> drainReviewsWith(SendReview send);
    Task<bool> drainCorrectionsWith(SendCorrection send);
    /// Whether there is nothing to send now.
    bool isEmpty() const;
    /// Deletes all unsent entries.
    Task<> clear();
    /// Runs `work`, then clears the queue unless that failed. Running requests complete first and
    /// no new ones start, so that the server has no rating from before the end of `work`.
    Task<> clearAfter(std::function<Task<>()> work);

signals:
    /// The server has a review, whoever has sent it.
    void accepted(const RecordReviewResponse &answer);
    /// A stored entry was deleted, since the server rejects it or has a newer rating.
    void givenUp(const QString &reviewId);
    /// That was since another device has rated the word.
    void superseded(const RecordReviewRequest &review);

private:
    using Send = std::function<Task<RecordReviewResponse>()>;
    Task<RecordReviewResponse> sendShared(
        PersistentQueue &list, const QString &text, const Send &send);
    Task<RecordReviewResponse> deliver(PersistentQueue *list, QString text, Send send);
    Task<bool> drain(SendReview send);
    void forgetCorrectionsOf(const QString &reviewId);

    PersistentQueue reviews_, corrections_;  // the JSON of each entry
    QString held_;
    const std::function<bool()> isActive_;
    QHash<QString, Task<RecordReviewResponse>> inFlight_;
    bool paused_ = false;
    std::optional<Task<bool>> runningDrain_;
};
