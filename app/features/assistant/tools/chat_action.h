#pragma once
#include "chat_message.h"
#include "core/task.h"
#include <QSet>

class Session;

/// A change to the learner's words or wordbooks that the model proposes, checked and ready to be
/// carried out.
struct PreparedChatAction {
    QString tool;
    // with whole identifiers, or "@N" for what the change at N makes
    Json args;
    QList<std::pair<QString, QString>> labels = {};   // tell the learner about it
    QList<std::pair<QString, QString>> details = {};  // more, as long as they can decide
    QSet<int> dependsOn = {};                         // the earlier changes that it needs
};

/// What came of a call. Nothing of it counts before the reply takes it up: a check that takes
/// longer than the reply must not change anything behind the learner's back.
struct ToolOutcome {
    ToolResultBlock told;                     // to the model
    QList<PreparedChatAction> proposed = {};  // for the learner to confirm
    QList<DictionaryEvidence> evidence = {};  // entries that the model saw
};

enum class ActionOutcome {
    done,
    failed,
    skipped,  // not wanted, or what it needs was not done
    partial,  // a word was added, but not to its wordbook
    unknown,  // asked for, but no answer came
};

/// What became of a change, and why it isn't done.
struct ActionResult {
    ActionOutcome outcome = ActionOutcome::skipped;
    std::exception_ptr failure = {};
};
/// The learner has switched the assistant off meanwhile.
struct AssistantSwitchedOff : std::exception {};

/// What a change has made or changed.
struct ChangeResult {
    QString id;                                       // by which later changes know it
    std::optional<QString> wordbookId = {};           // where it is to be put, and
    ActionOutcome otherwise = ActionOutcome::failed;  // what it comes to when that fails
};

/// Checks a change. `earlier` are those that were proposed before it for the same question. Throws
/// a ToolError for the model to read.
Task<PreparedChatAction> prepareAction(
    Session &session, QString tool, Json args, QList<PreparedChatAction> earlier);

/// Carries out the selected changes, one after another, and gives a result for each of all.
/// `mayWrite` is asked before each request, and `settled` hears of each that is done with.
Task<QList<ActionResult>> executeActions(Session &session, QList<PreparedChatAction> actions,
    QSet<int> selected, std::function<bool()> mayWrite,
    std::function<void(int change, ActionResult result)> settled);
