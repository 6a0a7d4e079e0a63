#pragma once
#include "data/local/pending_review_store.h"
#include "data/api/study_cards.h"
#include "data/repositories/quiz_repository.h"
#include "domain/study/memory_state.h"

class Session;
class StudyRepository;
class WordRepository;

/// A rating of this session with its state on the server.
struct QuizReview {
    int card;  // index of the card
    Moment ratedAt;
    bool timedOut = false;                // nobody gave this rating
    RecordReviewRequest request = {};     // with the latest rating
    std::optional<qint64> revision = {};  // of the rating on the server
    std::optional<Rating> saved = {};
    bool autoMastered = false;
    qint64 count = 0;  // the word's number of reviews at that time
    // `refused` ratings can't be retried
    bool failed = false, refused = false;
    std::optional<Task<>> sending = {};
};
using QuizReviewPtr = std::shared_ptr<QuizReview>;

/// Sends the ratings of a session. They are stored until the server accepts or rejects them.
class QuizReviews : public QObject {
    Q_OBJECT
public:
    explicit QuizReviews(Session &session);
    /// Sends a new or changed rating.
    void send(const QuizReviewPtr &review);
    /// Stores the rating of an answer, in case the learner leaves before completing the card.
    void hold(QuizReview review);
    void discardHeldAnswer() { outbox_.hold({}); }
    /// Nobody completes that card any more, so that its rating is sent. False if there is none.
    bool release() { return outbox_.release(); }
    /// Retries failed ratings, also those of earlier sessions.
    void resend();
    int failed() const {
        return int(
            std::ranges::count(all_, true, [](const QuizReviewPtr &each) { return each->failed; }));
    }
    /// Loads the current deck from the server, to detect ratings by other devices. New ratings wait
    /// for the response.
    Task<QuizDeckResponse> compare();
    /// Whether the word was deleted or withdrawn. The repository signals that.
    Task<bool> isDeleted(QString wordId);
    /// Words with unsent ratings, including those of earlier sessions.
    QList<RecordReviewRequest> unsent() const { return outbox_.load(); }
    /// Waits for all running requests.
    Task<> sent();
    /// Waits for all running requests, and retries failed ones.
    Task<> sendPending();
    /// Called for a new session, which gets no more signals about these ratings.
    void reset() {
        all_.clear();
        release();
        serverDeck_ = {};  // words that were completed yesterday may be due again
    }
    /// The word was deleted.
    void removeWord(const QString &wordId) {
        all_.removeIf([&](const QuizReviewPtr &each) { return each->request.wordId == wordId; });
    }

signals:
    /// `mastered` is the change in the number of mastered words: 1, 0, or -1 after a correction.
    void arrived(const QuizReviewPtr &review, int mastered);
    void saveFailed(const QuizReview &review);
    /// Another device has rated the word, so this rating is discarded.
    void superseded(const QuizReviewPtr &review);
    /// The word was deleted, or is no longer shared.
    void withdrawn(const QuizReview &review);

private:
    Task<> deliver(QuizReviewPtr review, bool isRetry);
    void accept(const QuizReviewPtr &review, const RecordReviewResponse &answer);
    Task<> fetchRatings();
    QString newReviewId(const QuizReview &review) const;
    Task<RecordReviewResponse> save(QuizReviewPtr review, bool isRetry);
    Task<RecordReviewResponse> create(RecordReviewRequest request);
    Task<RecordReviewResponse> sendUnlessRated(RecordReviewRequest request);
    Task<RecordReviewResponse> change(RecordReviewRequest request, qint64 replaces, bool isRetry);

    const QString userId_;
    PendingReviewStore &outbox_;
    QuizRepository &quiz_;
    WordRepository &words_;
    StudyRepository &study_;
    std::optional<Task<>> comparison_;
    QuizDeckResponse serverDeck_;
    QList<QuizReviewPtr> all_;
};
