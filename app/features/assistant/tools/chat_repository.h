#pragma once
#include "chat_refs.h"
#include "chat_turn.h"
#include "core/task.h"
#include "data/api/dictionary_api.h"
#include "data/api/word.h"

class Session;

/// What the model is told, and the dictionary entries that it saw.
struct ToolAnswer {
    Json result;
    QList<DictionaryEvidence> evidence = {};
};

/// A call that can't be carried out as it is. The model reads why.
struct ToolRefusal : std::runtime_error {
    explicit ToolRefusal(const QString &why) : runtime_error(why.toStdString()) {}
};
struct UnresolvedRefError : ToolRefusal {
    explicit UnresolvedRefError(const QString &ref)
        : ToolRefusal("UnresolvedRefError: \"" + ref +
              "\" is not a known id — call search_words or re-check the list above for the real "
              "id.") {}
};

/// A dictionary entry that the model looked up, and may propose to save.
struct LookedUpEntry {
    QString id;
    std::optional<int> jlptLevel = {};
    QString reading = {};
    std::optional<QString> savedWordRef = {};  // the learner has the word already
    QString term = {};
};

/// Shows the model what the learner has: words, wordbooks and quizzes. Remembers what it has shown,
/// and under which short names.
class ChatRepository : public QObject {
public:
    explicit ChatRepository(Session &session) : session_(session) {}

    /// Runs a tool that only reads.
    Task<ToolAnswer> lookUp(ToolCall call, QString language);

    ChatRefTable refs;
    std::optional<LookedUpEntry> lookedUp(const QString &dictRef) const;
    /// Names a word, and remembers what it says of its dictionary entry.
    QString wordRef(const WordResponse &word);

private:
    struct Asked {
        Json args;
        QString language;
        std::shared_ptr<QList<DictionaryEvidence>> evidence;
    };
    Task<Json> listWordbooks(Asked asked);
    Task<Json> listWords(Asked asked);
    Task<Json> listWordbookWords(Asked asked);
    Task<Json> searchWords(Asked asked);
    Task<Json> searchIdioms(Asked asked);
    Task<Json> lookUpWords(Asked asked);
    Task<Json> lookUpWord(Asked asked, QString term);
    Task<Json> kanjiReadings(QString kanji, QString language);
    Task<Json> getWordExamples(Asked asked);
    Task<Json> listQuizSessions(Asked asked);
    Task<Json> listQuizMistakes(Asked asked);
    Task<Json> getQuizSession(Asked asked);

    Json answerWith(const WordResponse &saved, const Asked &asked);
    Json answerWith(const DictionaryResult &found, const QString &term, const Asked &asked);
    Json compactWord(const WordResponse &word);
    Json wordPage(const WordListResponse &words, int offset);

    Session &session_;
    QHash<QString, LookedUpEntry> lookups_;
    QHash<QString, DictionaryEvidence> evidence_;  // by word or dictionary entry
};
