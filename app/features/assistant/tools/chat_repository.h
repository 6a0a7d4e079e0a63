#pragma once
#include "chat_refs.h"
#include "chat_turn.h"
#include "core/task.h"
#include "data/api/dictionary_api.h"
#include "data/api/word.h"
#include "tool_query.h"

class Session;

/// What the model is told, and the dictionary entries that it saw.
struct ToolAnswer {
    Json result;
    QList<DictionaryEvidence> evidence = {};
};

/// A dictionary entry that the model looked up, and may propose to save.
struct LookedUpEntry {
    QString id;
    std::optional<int> jlptLevel = {};
    QString reading = {};
    std::optional<QString> savedWordRef = {};  // the learner has the word already
    QString term = {};
};

/// What the model has seen of the learner's words, wordbooks and quizzes, and under which short
/// names.
class ChatRepository : public QObject {
public:
    explicit ChatRepository(Session &session) : session(session) {}

    /// Runs a tool that only reads.
    Task<ToolAnswer> lookUp(ToolCall call, QString language);

    /// Names a word, and remembers what it says of its dictionary entry.
    QString wordRef(const WordResponse &word);
    /// Throws an UnresolvedRefError for a name that nothing has.
    ChatRefTable::Entry named(const QString &ref) const;

    /// A word, or a page of them, as the model reads it.
    Json compactWord(const WordResponse &word);
    Json wordPage(const WordListResponse &words, int offset);

    Session &session;
    ChatRefTable refs;
    QHash<QString, LookedUpEntry> lookups;        // by the name of the entry
    QHash<QString, DictionaryEvidence> evidence;  // by word or dictionary entry
};
