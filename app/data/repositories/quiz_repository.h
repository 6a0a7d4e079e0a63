#pragma once
#include "data/api/quelta_api_client.h"
#include "data/api/study_api.h"
#include "data/local/pending_review_store.h"
#include "examples.h"

struct DueCard;
struct WordResponse;

/// A word that was never rated.
DueCard newCard(const WordResponse &word);
/// The ID of a rating that only the time limit gave. It is the same on all devices, so that the
/// server counts it once, and a device on which somebody rates the word can replace it.
QString timeOutReviewId(const QString &userId, const RecordReviewRequest &review);

/// Cards for the quiz, and its ratings.
class QuizRepository : public QObject {
    Q_OBJECT
public:
    explicit QuizRepository(QueltaApiClient &api) : api_(api) {}

    Task<QList<DueCard>> due(int limit);
    /// New words with initial progress.
    Task<QList<DueCard>> newCards(int count);
    Task<int> dueCount() { co_return (co_await api_.studyController().dueCount()).count; }
    /// Candidates for wrong choices.
    Task<QList<ExampleChoice>> distractorPool();
    Task<Keyed<QList<ExampleSentence>>> examplesByEntry(QStringList entryIds);

    /// Throws `ReviewSuperseded` if another device has rated the word on the same study day.
    Task<RecordReviewResponse> review(RecordReviewRequest review);
    Task<RecordReviewResponse> correctReview(
        qint64 expectedRevision, RecordReviewRequest review, QString reviewId);
    /// Sends the stored ratings of earlier sessions. A word that was rated on another device
    /// meanwhile keeps that rating, unless only the time limit gave it.
    Task<> sendPending(PendingReviewStore &kept);

signals:
    /// The server has a new or corrected rating of this study day, so that counts, streak and
    /// history are stale.
    void studied(const QString &day);

private:
    Task<RecordReviewResponse> reviewLate(RecordReviewRequest review, QString userId);
    Task<RecordReviewResponse> replaceTimeOut(RecordReviewRequest review, QString timeOutId);

    QueltaApiClient &api_;
};
