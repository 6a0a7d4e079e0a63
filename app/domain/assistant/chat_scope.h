#pragma once
#include "core/date_time.h"
#include "core/json/wire_names.h"
#include "quiz_scope.h"

/// Of everything that is stored of the conversations.
inline constexpr auto conversationKeyPrefix = "ai_chat_pages_v4:";
/// Followed by the ID of a learner whose conversations the sign-out deletes.
inline constexpr auto leavingKeyPrefix = "ai_chats_leave:";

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

/// The subject of a conversation with the assistant.
using ChatScope = std::variant<GeneralScope, WordScope, WordbookScope, QuizScope>;

/// Stored under these names. Same order as `ChatScope`.
enum class ChatScopeKind { general, word, wordbook, quiz };
WIRE_NAMES(ChatScopeKind, "general", "word", "wordbook", "quiz")
inline ChatScopeKind kindOf(const ChatScope &scope) { return ChatScopeKind(scope.index()); }

/// The key of the first conversation with this scope.
QString sessionKeyFor(const ChatScope &scope);
/// The study date in the key of a conversation that began before the first rating of its quiz,
/// which creates the session on the server.
std::optional<QString> studyDateIn(const QString &sessionKey);
/// A key for a further conversation with this scope.
QString newSessionKeyFor(const ChatScope &scope, Moment now);
/// The word of the quiz card that a question is about.
std::optional<QString> quizWordOf(const ChatScope &scope);
/// The scope of an earlier question about this word. Its quiz card may have been answered since.
ChatScope scopeAbout(const std::optional<QString> &quizWord, const ChatScope &scope);
/// Identifies the subject, to find all conversations about it.
std::optional<QString> sessionEntityIdFor(const ChatScope &scope);
