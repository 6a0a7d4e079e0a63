#pragma once
#include "core/json/json.h"
#include "core/task.h"
#include <QSet>

class Session;

/// A change to the learner's words or wordbooks that the model proposes, checked and ready to be
/// carried out.
struct PreparedChatAction {
    QString tool;
    // with whole identifiers, or "@N" for what the change at N makes
    Json args;
    QList<std::pair<QString, QString>> labels = {};  // tell the learner about it
    QSet<int> dependsOn = {};                        // the earlier changes that it needs
};

enum class ActionOutcome {
    done,
    failed,
    skipped,  // not wanted, or what it needs was not done
    partial,  // a word was added, but not to its wordbook
};

/// Checks a change. `earlier` are those that were proposed before it for the same question. Throws
/// a ToolRefusal for the model to read.
Task<PreparedChatAction> prepareAction(
    Session &session, QString tool, Json args, QList<PreparedChatAction> earlier);

/// Carries out the selected changes, one after another, and gives an outcome for each of all.
/// `mayWrite` is asked before each request, and `settled` hears how many are done with.
Task<QList<ActionOutcome>> executeActions(Session &session, QList<PreparedChatAction> actions,
    QSet<int> selected, std::function<bool()> mayWrite, std::function<void(int)> settled);
