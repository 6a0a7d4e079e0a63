#pragma once
#include "chat_tool.h"

struct WordResponse;

/// Checks one change that the model proposes. Its tool takes the steps that it needs, and each
/// throws a ToolError for the model to read.
class ChangeValidator : public QObject {
public:
    ChangeValidator(
        Session &session, const QString &tool, Json args, QList<PreparedChatAction> earlier);

    /// What the model gave, or nothing.
    std::optional<QString> text(const char *argument) const;
    /// Tells the learner what the change concerns, or what shall be. The name is a text of
    /// `aiActions`.
    void label(const QString &name, const QString &text);
    /// The same for those of the arguments that were given.
    void labelGiven(std::initializer_list<const char *> arguments);

    /// Finds the word of "wordId". Nothing when an earlier change is to make it.
    Task<std::optional<WordResponse>> findWord();
    /// Finds the wordbook of "wordbookId", if one is named. It must be the learner's own.
    Task<> findWordbook();
    /// There must be more than the name of what is to be changed.
    void mustChangeSomething() const;

    Session &session;
    PreparedChatAction action;

private:
    bool takeEarlier(const char *argument, const QString &ref, const QString &maker,
        const char *labelThere, const char *labelHere);
    QString identify(const char *argument, const QString &ref);

    const Json asked_;
    const QList<PreparedChatAction> earlier_;
};
