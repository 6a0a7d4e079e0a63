#pragma once
#include "quiz_scope.h"

struct GeneralScope {
    bool operator==(const GeneralScope &) const = default;
};
struct WordScope {
    QString wordId;
    bool operator==(const WordScope &) const = default;
};
struct WordbookScope {
    QString wordbookId;
    bool operator==(const WordbookScope &) const = default;
};

/// What a conversation with the assistant is about.
using ChatScope = std::variant<GeneralScope, WordScope, WordbookScope, QuizScope>;
