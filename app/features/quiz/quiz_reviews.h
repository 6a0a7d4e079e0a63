#pragma once
#include "data/local/pending_review_store.h"
#include "data/repositories/quiz_repository.h"
#include "domain/study/memory_state.h"

class Session;
class StudyRepository;
class WordRepository;

/// A rating of this session, and what the server has of it.
struct QuizReview {
    int card;  // its index
    Moment ratedAt;
    RecordReviewRequest request = {};     // as chosen last
    std::optional<qint64> revision = {};  // of the rating that the server has
    std::optional<Rating> saved = {};
    bool autoMastered = false;
    qint64 count = 0;  // of the word's ratings by then
    // what is refused is over; anything else can be tried again
    bool failed = false, refused = false;
    std::optional<Task<>> sending = {};
};
using QuizReviewPtr = std::shared_ptr<QuizReview>;

/// Brings the ratings of one session to the server, now or another day. None is lost unless the
/// server itself refuses it.
class QuizReviews : public QObject {
    Q_OBJECT
public:
    explicit QuizReviews(Session &session);
    /// Sends a rating, or what it was changed to.
    void send(const QuizReviewPtr &review);
    /// Tries again what has failed.
    void resend();
    int failed() const {
        return int(
            std::ranges::count(all_, true, [](const QuizReviewPtr &each) { return each->failed; }));
    }
    /// Asks which words of which day are rated by now, also on other devices. Ratings that are
    /// given meanwhile wait a moment for the answer.
    Task<QuizDeckResponse> compare();
    /// The words whose ratings the server has yet to hear of, also from earlier sessions.
    QSet<QString> unsent() const;
    /// Waits until nothing is on its way.
    Task<> sent();
    /// Waits, and sends what was left over.
    Task<> sendRest();
    /// Another session begins: nobody hears of these ratings any more.
    void forget() { all_.clear(); }
    /// The word is gone, and its card with it.
    void forget(const QString &wordId) {
        all_.removeIf([&](const QuizReviewPtr &each) { return each->request.wordId == wordId; });
    }

signals:
    /// `mastered` is how many words this made mastered: 1, 0 or, when a change takes it back, -1.
    void arrived(const QuizReview &review, int mastered);
    void missed(const QuizReview &review);
    /// Another device has rated the same word: this rating doesn't count.
    void superseded();
    /// The word was deleted, or is no longer shared, before its rating came.
    void withdrawn(const QuizReview &review);

private:
    Task<> deliver(QuizReviewPtr review, bool again);
    Task<> askWhatIsRated();
    Task<bool> isGone(QString wordId);
    Task<RecordReviewResponse> create(RecordReviewRequest request);
    Task<RecordReviewResponse> sendUnlessRated(RecordReviewRequest request);
    Task<RecordReviewResponse> change(RecordReviewRequest request, qint64 replaces, bool again);

    PendingReviewStore &outbox_;
    QuizRepository &quiz_;
    WordRepository &words_;
    StudyRepository &study_;
    std::optional<Task<>> comparison_;
    QuizDeckResponse now_;
    QList<QuizReviewPtr> all_;
};
