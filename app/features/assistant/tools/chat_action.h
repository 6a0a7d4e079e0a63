#pragma once
#include "core/task.h"
#include "features/ai/chat/chat_message.h"
#include <QSet>

class Session;

/// A validated change to words or wordbooks, ready to be applied.
struct PreparedChatAction {
    QString tool;
    // with complete IDs, or "@N" for the result of change N; "before" has the values to be replaced
    Json args;
    QList<std::pair<QString, QString>> labels = {};   // shown to the learner
    QList<std::pair<QString, QString>> details = {};  // only shown before the decision
    QSet<int> dependsOn = {};                         // indices of earlier changes
};

/// The result of a tool call. It must not change any state, since the reply may have ended before
/// it: the reply applies it.
struct ToolOutcome {
    ToolResultBlock told;                     // to the model
    QList<PreparedChatAction> proposed = {};  // need confirmation
    QList<DictionaryEvidence> evidence = {};  // dictionary entries that the model has seen
};

enum class ActionOutcome {
    done,
    failed,
    skipped,  // deselected, or a change that it depends on was not applied
    partial,  // the word was added, but not to its wordbook
    unknown,  // no response from the server
};

/// The result of a change, with the reason why it, or a part of it, was not applied.
struct ActionResult {
    ActionOutcome outcome = ActionOutcome::skipped;
    std::exception_ptr failure = {};
};
/// The assistant was disabled meanwhile.
struct AssistantSwitchedOff : std::exception {};
/// The learner has changed the same since it was proposed.
struct ChangedSinceProposal : std::exception {};

/// The object that a change has created or modified.
struct ChangeResult {
    QString id;                                       // for later changes that refer to it
    std::optional<QString> wordbookId = {};           // wordbook that the word must be added to
    ActionOutcome otherwise = ActionOutcome::failed;  // the outcome if that fails
    // why nothing was created although the object exists, which later changes can use
    std::exception_ptr refusal = {};
};

/// Validates a change. `earlier` are the previous changes of the same turn. Throws a `ToolError`
/// that the model can read.
Task<PreparedChatAction> prepareAction(
    Session &session, QString tool, Json args, QList<PreparedChatAction> earlier);

/// Applies the changes in order, except those that were deselected, and returns a result for each
/// change. `mayWrite` is called before each request, `settled` after each change. Throws if there
/// is no connection, before `begun` is called and anything is sent.
Task<QList<ActionResult>> executeActions(Session &session, QList<PreparedChatAction> actions,
    QSet<int> deselected, std::function<bool()> mayWrite, std::function<void()> begun,
    std::function<void(int change, ActionResult result)> settled);
