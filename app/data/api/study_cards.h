#pragma once
#include "reviews_api.h"
#include "word.h"

/// A word that may be asked, with its progress.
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

/// The cards of one study day.
struct QuizDeckResponse {
    VALUE(QuizDeckResponse)
    FIELD(QList<DueCard>, cards);
    FIELD(QStringList, completedWordIds);
    FIELD(bool, initialized);  // the words of the day have been chosen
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
