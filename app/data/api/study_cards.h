#pragma once
#include "reviews_api.h"
#include "word.h"

/// A word with its progress.
struct DueCard {
    VALUE(DueCard)
    QML_VALUE_TYPE(dueCard)
    FIELD(StudyProgressResponse, progress);
    FIELD(WordResponse, word);
};

struct DueCardsResponse {
    VALUE(DueCardsResponse)
    FIELD(QList<DueCard>, cards);
};

struct NewPoolResponse {
    VALUE(NewPoolResponse)
    FIELD(QList<WordResponse>, words);
};

/// The quiz of a study day.
struct QuizDeckResponse {
    VALUE(QuizDeckResponse)
    FIELD(QList<DueCard>, cards);
    // takes no new words, since other filters were chosen for the next days
    OPTIONAL(bool, closed);
    FIELD(QStringList, completedWordIds);
    FIELD(bool, initialized);  // whether its words have been selected
    OPTIONAL(QString, sessionId);
    FIELD(DateTime, studyDate);
};

struct QuizHistoryCardResponse {
    VALUE(QuizHistoryCardResponse)
    QML_VALUE_TYPE(quizHistoryCardResponse)
    OPTIONAL(QString, cardType);
    FIELD(int, quality);
    OPTIONAL(ReviewSnapshot, snapshot);
    FIELD(WordResponse, word);
};

struct QuizHistoryDetailResponse {
    VALUE(QuizHistoryDetailResponse)
    FIELD(QList<QuizHistoryCardResponse>, cards);
    FIELD(int, masteredInSessionCount);
    FIELD(int, newCount);
    FIELD(DateTime, studyDate);
};
