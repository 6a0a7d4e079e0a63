#pragma once
#include "data/api/quelta_api_client.h"
#include "data/api/reviews_api.h"
#include "domain/quiz/example_quiz_card.h"
#include "domain/study/study_progress.h"

/// What a quiz asks for, and what becomes of its ratings. `language` tells "ko" or "en" at the moment of each call.
class QuizRepository : public QObject {
public:
    QuizRepository(QueltaApiClient &api, std::function<QString()> language) : api_(api), language_(std::move(language)) {}

    Task<QList<DueCard>> due(int limit);
    /// Words that were never studied, with the progress of such words.
    Task<QList<DueCard>> newCards(int count);
    Task<int> dueCount();
    /// Words among which wrong answers are found.
    Task<QList<ExampleChoice>> distractorPool();
    Task<Keyed<QList<ExampleSentence>>> examplesByEntry(QStringList entryIds);

    Task<RecordReviewResponse> review(RecordReviewRequest review);
    Task<RecordReviewResponse> correctReview(qint64 expectedRevision, RecordReviewRequest review, QString reviewId);

private:
    QueltaApiClient &api_;
    const std::function<QString()> language_;
};

/// What a rating makes of a card. Who sends it adds the review's identifier and the study day.
RecordReviewRequest buildReview(const DueCard &card, QString cardType, Moment now, Rating rating, std::optional<ReviewSnapshot> snapshot = {});
