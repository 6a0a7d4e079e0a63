#pragma once
#include <QString>

/// The words for practice and listening.
struct PracticeScope {
    QString wordbookId = {};  // empty for all active words
    bool operator==(const PracticeScope &) const = default;
};

inline size_t qHash(const PracticeScope &scope, size_t seed = 0) {
    return qHash(scope.wordbookId, seed);
}
