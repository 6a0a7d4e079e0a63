#pragma once
#include "data/api/quelta_api_client.h"
#include "data/api/study_api.h"
#include "data/api/study_cards.h"
#include "data/local/pending_review_store.h"
#include "examples.h"

/// Converts a word to a choice of a cloze card.
ExampleChoice choiceOf(const WordResponse &word);
/// A word that was never rated.
DueCard newCard(const WordResponse &word);

/// Cards for the quiz, and its ratings.
class QuizRepository : public QObject {
    Q_OBJECT
public:
    explicit QuizRepository(QueltaApiClient &api) : api_(api) {}

    Task<QList<DueCard>> due(int limit) {
        co_return (co_await api_.studyController().due(limit, api_.language())).cards;
    }
    /// New words with initial progress.
    Task<QList<DueCard>> newCards(int count);
    Task<int> dueCount() { co_return (co_await api_.studyController().dueCount()).count; }
    /// Candidates for wrong choices.
    Task<QList<ExampleChoice>> distractorPool();
    Task<Keyed<QList<ExampleSentence>>> examplesByEntry(QStringList entryIds);

    Task<RecordReviewResponse> review(RecordReviewRequest review);
    Task<RecordReviewResponse> correctReview(
        qint64 expectedRevision, RecordReviewRequest review, QString reviewId);
    /// Sends the stored ratings of earlier sessions, except those of words that were rated on
    /// another device meanwhile.
    Task<> sendPending(PendingReviewStore &kept);

signals:
    /// The server has a new or corrected rating, so that counts, streak and history are stale.
    void studied();

private:
    Task<QuizDeckResponse> ratedToday();
    Task<RecordReviewResponse> reviewUnlessRated(RecordReviewRequest review, QuizDeckResponse deck);

    QueltaApiClient &api_;
};
