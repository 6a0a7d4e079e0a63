#pragma once
#include "core/task.h"
#include <QSet>

class Session;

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
