#pragma once
#include "chat_tool.h"

struct WordResponse;
struct WordbookResponse;

/// Validates a proposed change. Each tool calls the functions that it needs. They throw a
/// `ToolError` that the model can read.
class ChangeValidator : public QObject {
public:
    ChangeValidator(
        Session &session, const QString &tool, Json args, QList<PreparedChatAction> earlier);

    /// An argument, if it was given.
    std::optional<QString> text(const char *argument) const;
    /// Adds a label for the learner. The name is a key in `aiActions`.
    void label(const QString &name, const QString &text);
    /// Adds labels for the given arguments.
    void labelGiven(std::initializer_list<const char *> arguments);

    /// Loads the word of "wordId". Returns nothing if an earlier change creates it.
    Task<std::optional<WordResponse>> findWord();
    /// The same for changes of the word itself: it must belong to the learner.
    Task<> findOwnWord();
    /// Loads the wordbook of "wordbookId", if given. It must belong to the learner. Returns nothing
    /// if an earlier change creates it.
    Task<std::optional<WordbookResponse>> findWordbook();
    /// Throws if there is no argument besides the ID.
    void mustChangeSomething() const;

    Session &session;
    PreparedChatAction action;

private:
    void remember(const Json &found);
    bool takeEarlier(const char *argument, const QString &ref, const QString &maker,
        const char *labelThere, const char *labelHere);
    QString identify(const char *argument, const QString &ref);

    const Json asked_;
    const QList<PreparedChatAction> earlier_;
};

/// Throws if another device has changed what a change would replace. Equal values are no conflict:
/// a repeated request may have been applied.
Task<> requireUnchanged(Session &session, Json args);
