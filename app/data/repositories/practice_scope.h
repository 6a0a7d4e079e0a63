#pragma once
#include <QString>

/// Which words practice and listening take: those of one wordbook, or all active ones.
struct PracticeScope {
    QString wordbookId = {};  // empty: all active words
    bool operator==(const PracticeScope &) const = default;
};

inline size_t qHash(const PracticeScope &scope, size_t seed = 0) {
    return qHash(scope.wordbookId, seed);
}
