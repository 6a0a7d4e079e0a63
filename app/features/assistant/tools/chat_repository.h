#pragma once
#include "chat_refs.h"
#include "core/task.h"
#include "domain/scan/entry_texts.h"
#include "features/ai/chat/chat_turn.h"
#include "tool_query.h"

class Session;
struct WordListResponse;
struct WordResponse;

/// The result for the model, and the dictionary entries in it.
struct ToolAnswer {
    Json result;
    QList<DictionaryEvidence> evidence = {};
};

/// A dictionary entry that the model has looked up and may propose to save.
struct LookedUpEntry {
    QString id;
    std::optional<int> jlptLevel = {};
    EntryMeaning meaning = {};
    QString reading = {};
    std::optional<QString> savedWordRef = {};  // if the learner has the word already
    QString term = {};
};

/// The words, wordbooks and quizzes that the model has seen, with their references.
class ChatRepository : public QObject {
public:
    explicit ChatRepository(Session &session) : session(session) {}

    /// Executes a read-only tool.
    Task<ToolAnswer> lookUp(ToolCall call, QString language);

    /// Returns the reference of a word, and stores its dictionary entry as evidence.
    QString wordRef(const WordResponse &word);
    /// Throws an `UnresolvedRefError` for an unknown reference.
    ChatRefTable::Entry named(const QString &ref) const;

    /// Converts a word, or a page of words, for the model.
    Json compactWord(const WordResponse &word);
    Json wordPage(const WordListResponse &words, int offset);

    Session &session;
    ChatRefTable refs;
    QHash<QString, LookedUpEntry> lookups;        // by reference
    QHash<QString, DictionaryEvidence> evidence;  // by ID of the word or entry
};
