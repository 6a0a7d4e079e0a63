#include "chat_scope.h"
#include <QRegularExpression>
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
    if (const auto *quiz = std::get_if<QuizScope>(&scope)) {
        const auto session = recordedSession(*quiz);
        return session ? session : quiz->wordId;
    }
    return {};
}

std::optional<QString> quizWordOf(const ChatScope &scope) {
    const auto *quiz = std::get_if<QuizScope>(&scope);
    return quiz ? quiz->term : std::nullopt;
}

ChatScope scopeAbout(const std::optional<QString> &quizWord, const ChatScope &scope) {
    const auto *quiz = std::get_if<QuizScope>(&scope);
    if (!quiz || !quizWord || quiz->term == quizWord) return scope;
    return QuizScope{.sessionId = quiz->sessionId,
        .term = quizWord,
        .attempted = true,
        .studyDate = quiz->studyDate};
}

QString sessionKeyFor(const ChatScope &scope) {
    const QString kind = wireName(kindOf(scope));
    if (kindOf(scope) == ChatScopeKind::general) return kind;
    const QString key = ':' + sessionEntityIdFor(scope).value_or("none");
    const auto *quiz = std::get_if<QuizScope>(&scope);
    if (quiz && recordedSession(*quiz)) return "quiz-session" + key;
    if (quiz && quiz->studyDate) return kind + key + '#' + *quiz->studyDate;
    return kind + key;
}

std::optional<QString> studyDateIn(const QString &sessionKey) {
    static const QRegularExpression form("\\Aquiz:[^#]*#([0-9]{4}-[0-9]{2}-[0-9]{2})(#|\\z)");
    const auto match = form.match(sessionKey);
    return match.hasMatch() ? std::optional(match.captured(1)) : std::nullopt;
}

QString newSessionKeyFor(const ChatScope &scope, Moment now) {
    return sessionKeyFor(scope) + "#" + QString::number(now.time_since_epoch().count());
}
