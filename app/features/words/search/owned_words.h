#pragma once
#include "core/task.h"
#include "data/api/dictionary_api.h"
#include <QSet>

class Session;
struct CreateWordRequest;
struct WordResponse;

/// A word as it is written, and as it is read if that is known.
struct SpokenTerm {
    QString term, reading = {};
    bool operator==(const SpokenTerm &) const = default;
    friend size_t qHash(const SpokenTerm &word, size_t seed = 0) {
        return qHashMulti(seed, word.term, word.reading);
    }
};

/// The words that the learner already has, in whatever spelling. Another reading of the same
/// writing is another word, as からい and つらい for 辛い, unless they are of the same entry.
Task<QSet<SpokenTerm>> ownedAmong(Session &session, QList<SpokenTerm> words);

/// How a dictionary entry and a word may agree.
enum class Spelling { Same, Any };

/// Finds a dictionary entry among the learner's words. In `Any` spelling only if the server says
/// that it is there: 友だち is 友達, and 風呂 お風呂, but 聞く and 聴く are two words.
std::optional<WordResponse> ownedWord(const QList<WordResponse> &words, const QString &entryId,
    const QList<JapaneseForm> &forms, Spelling spelling);

/// Finds the learner's word that a new one would repeat.
Task<std::optional<WordResponse>> findOwned(
    Session &session, CreateWordRequest word, Spelling spelling);
