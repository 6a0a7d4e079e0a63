#pragma once
#include "core/date_time.h"
#include "core/json/wire_names.h"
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

/// Kept by these names, in the order of `ChatScope`.
enum class ChatScopeKind { general, word, wordbook, quiz };
WIRE_NAMES(ChatScopeKind, "general", "word", "wordbook", "quiz")
inline ChatScopeKind kindOf(const ChatScope &scope) { return ChatScopeKind(scope.index()); }

/// The key of the first conversation about this.
QString sessionKeyFor(const ChatScope &scope);
/// A key for one more.
QString newSessionKeyFor(const ChatScope &scope, Moment now);
/// By what the conversations about the same are found.
std::optional<QString> sessionEntityIdFor(const ChatScope &scope);
