#include "chat_scope.h"
#include <chrono>

/// The ID of the quiz session on the server, if it is known.
static std::optional<QString> recordedSession(const QuizScope &scope) {
    const bool known =
        !scope.sessionId.isEmpty() && scope.sessionId != "quiz" && scope.sessionId != "practice";
    return known ? std::optional(scope.sessionId) : std::nullopt;
}

std::optional<QString> sessionEntityIdFor(const ChatScope &scope) {
    if (const auto *word = std::get_if<WordScope>(&scope)) return word->wordId;
    if (const auto *book = std::get_if<WordbookScope>(&scope)) return book->wordbookId;
    if (const auto *quiz = std::get_if<QuizScope>(&scope))
        return recordedSession(*quiz) ? recordedSession(*quiz) : quiz->wordId;
    return {};
}

QString sessionKeyFor(const ChatScope &scope) {
    const auto *quiz = std::get_if<QuizScope>(&scope);
    const QString kind = quiz && recordedSession(*quiz) ? "quiz-session" : wireName(kindOf(scope));
    return kindOf(scope) == ChatScopeKind::general
        ? kind
        : kind + ":" + sessionEntityIdFor(scope).value_or("none");
}

QString newSessionKeyFor(const ChatScope &scope, Moment now) {
    return sessionKeyFor(scope) + "#" + QString::number(now.time_since_epoch().count());
}
