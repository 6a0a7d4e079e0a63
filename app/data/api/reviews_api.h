#pragma once
#include "server_call.h"

/// The learning state of a word on the server. Intervals are in days, card states are those of
/// `CardState`.
struct StudyProgressResponse {
    VALUE(StudyProgressResponse)
    QML_VALUE_TYPE(studyProgressResponse)
    FIELD(int, cardState);
    FIELD(int, consecutiveEasyCount);
    FIELD(double, difficulty);
    FIELD(double, easeFactor);
    FIELD(qint64, elapsedDays);
    FIELD(QString, id);
    FIELD(double, intervalDays);
    FIELD(qint64, lapses);
    OPTIONAL(DateTime, lastReviewedAt);  // missing for new words
    FIELD(qint64, learningSteps);
    FIELD(DateTime, nextReview);
    FIELD(qint64, reviewCount);
    FIELD(qint64, scheduledDays);
    FIELD(double, stability);
    FIELD(QString, userId);
    FIELD(QString, wordId);
};

struct DueCountResponse {
    VALUE(DueCountResponse)
    FIELD(int, count);
};

struct CreateQuizDeckRequest {
    VALUE(CreateQuizDeckRequest)
    FIELD(QString, studyDate);
    FIELD(QStringList, wordIds);
};

/// A cloze card as it was shown, with the learner's choice.
struct ExampleSnapshot {
    VALUE(ExampleSnapshot)
    QML_VALUE_TYPE(exampleSnapshot)
    FIELD(QString, answer);
    FIELD(QStringList, choices);
    FIELD(QString, maskTarget);
    OPTIONAL(QString, picked);
    FIELD(QString, sentence);
};

/// A handwriting card with the recognized text.
struct WritingSnapshot {
    VALUE(WritingSnapshot)
    QML_VALUE_TYPE(writingSnapshot)
    FIELD(QString, answer);
    FIELD(bool, correct);
    OPTIONAL(QString, recognized);
};

/// The content of a cloze or handwriting card. Plain word cards have none.
struct ReviewSnapshot {
    VALUE(ReviewSnapshot)
    QML_VALUE_TYPE(reviewSnapshot)
    OPTIONAL(ExampleSnapshot, example);
    OPTIONAL(WritingSnapshot, writing);
};

/// A rating of a word with the resulting progress. Unsent ratings are stored as the same JSON.
struct RecordReviewRequest {
    VALUE(RecordReviewRequest)
    FIELD(int, cardState);
    FIELD(QString, cardType);  // "word", "example" or "writing"
    FIELD(double, difficulty);
    FIELD(double, easeFactor);
    FIELD(qint64, elapsedDays);
    FIELD(double, intervalDays);
    FIELD(qint64, lapses);
    FIELD(qint64, learningSteps);
    FIELD(DateTime, nextReview);
    FIELD(int, quality);  // 1 Again, 2 Hard, 3 Good, 4 Easy
    OPTIONAL(QString, reviewId);
    FIELD(qint64, scheduledDays);
    OPTIONAL(ReviewSnapshot, snapshot);
    FIELD(double, stability);
    OPTIONAL(QString, studyDate);
    FIELD(QString, wordId);
};

struct RecordReviewResponse {
    VALUE(RecordReviewResponse)
    FIELD(bool, autoMastered);
    FIELD(StudyProgressResponse, progress);
    OPTIONAL(QString, reviewId);
    OPTIONAL(qint64, revision);  // expected by a later correction
};

struct CorrectReviewRequest {
    VALUE(CorrectReviewRequest)
    FIELD(qint64, expectedRevision);
    FIELD(RecordReviewRequest, review);
};
