#pragma once
#include "core/date_time.h"

/// A word in the learner's collection.
struct WordResponse {
    VALUE(WordResponse)
    QML_VALUE_TYPE(wordResponse)
    FIELD(DateTime, createdAt);
    FIELD(QString, dictionaryEntryId);  // for requesting examples, idioms and siblings
    FIELD(QString, id);
    OPTIONAL(int, jlptLevel);
    FIELD(bool, leech);  // repeatedly forgotten
    FIELD(bool, mastered);
    OPTIONAL(DateTime, masteredAt);
    FIELD(QString, meaning);
    OPTIONAL(QString, notes);
    OPTIONAL(QString, partOfSpeech);
    FIELD(qint64, priority);
    FIELD(QString, reading);
    OPTIONAL(QString, semanticCategory);
    FIELD(QStringList, tags);
    FIELD(QString, term);
    FIELD(DateTime, updatedAt);
    FIELD(QString, userId);
};

struct WordListResponse {
    VALUE(WordListResponse)
    FIELD(int, totalCount);  // of all matching words, not only of this page
    FIELD(QList<WordResponse>, words);
};
