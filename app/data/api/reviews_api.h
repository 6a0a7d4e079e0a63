#pragma once
#include "server_call.h"

/// What the server knows about the learner's memory of a word. Times are days, card states those of
/// the domain's `CardState`.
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
    OPTIONAL(DateTime, lastReviewedAt);  // nothing for a word that was never rated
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

/// A sentence with a gap, as it was shown, and what the learner picked.
struct ExampleSnapshot {
    VALUE(ExampleSnapshot)
    QML_VALUE_TYPE(exampleSnapshot)
    FIELD(QString, answer);
    FIELD(QStringList, choices);
    FIELD(QString, maskTarget);
    OPTIONAL(QString, picked);
    FIELD(QString, sentence);
};

/// A word that was to be written by hand, and what was recognized.
struct WritingSnapshot {
    VALUE(WritingSnapshot)
    QML_VALUE_TYPE(writingSnapshot)
    FIELD(QString, answer);
    FIELD(bool, correct);
    OPTIONAL(QString, recognized);
};

/// What a card showed that was no plain word card.
struct ReviewSnapshot {
    VALUE(ReviewSnapshot)
    QML_VALUE_TYPE(reviewSnapshot)
    OPTIONAL(ExampleSnapshot, example);
    OPTIONAL(WritingSnapshot, writing);
};

/// One rating of a word, with the progress that follows from it. Its JSON is also how unsent
/// ratings are kept on the device.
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
    OPTIONAL(qint64, revision);  // a correction names the one that it replaces
};

struct CorrectReviewRequest {
    VALUE(CorrectReviewRequest)
    FIELD(qint64, expectedRevision);
    FIELD(RecordReviewRequest, review);
};
