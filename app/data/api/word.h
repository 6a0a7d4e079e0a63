#pragma once
#include "core/date_time.h"

/// A word that the learner collected.
struct WordResponse {
    VALUE(WordResponse)
    QML_VALUE_TYPE(wordResponse)
    FIELD(DateTime, createdAt);
    FIELD(QString, dictionaryEntryId);  // examples, idioms and siblings are asked for with it
    FIELD(QString, id);
    OPTIONAL(int, jlptLevel);
    FIELD(bool, leech);  // forgotten again and again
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
    FIELD(int, totalCount);  // of all words that match, not only of this page
    FIELD(QList<WordResponse>, words);
};
