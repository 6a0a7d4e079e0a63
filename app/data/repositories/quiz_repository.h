#pragma once
#include "data/api/quelta_api_client.h"
#include "data/api/study_api.h"
#include "data/api/study_cards.h"
#include "data/local/pending_review_store.h"
#include "examples.h"

/// The word as an answer of an example card.
ExampleChoice choiceOf(const WordResponse &word);

/// What a quiz asks for, and what becomes of its ratings.
class QuizRepository : public QObject {
    Q_OBJECT
public:
    explicit QuizRepository(QueltaApiClient &api) : api_(api) {}

    Task<QList<DueCard>> due(int limit) {
        co_return (co_await api_.studyController().due(limit, api_.language())).cards;
    }
    /// Words that were never studied, with the progress of such words.
    Task<QList<DueCard>> newCards(int count);
    Task<int> dueCount() { co_return (co_await api_.studyController().dueCount()).count; }
    /// Words among which wrong answers are found.
    Task<QList<ExampleChoice>> distractorPool();
    Task<Keyed<QList<ExampleSentence>>> examplesByEntry(QStringList entryIds);

    Task<RecordReviewResponse> review(RecordReviewRequest review);
    Task<RecordReviewResponse> correctReview(
        qint64 expectedRevision, RecordReviewRequest review, QString reviewId);
    /// Sends what this device has kept of earlier ratings.
    Task<> sendRest(PendingReviewStore &kept);

signals:
    /// The server has a rating more, or another one: the counts, the streak and the history are
    /// others now.
    void studied();

private:
    QueltaApiClient &api_;
};
