#pragma once
#include "assistant_state.h"
#include "chat_action.h"
#include "chat_turn.h"

/// The changes that a reply proposes, until the learner has decided.
class ProposedChanges : public QObject {
    Q_OBJECT
public:
    explicit ProposedChanges(Session &session) : session_(session) {}

    /// Checks what a call proposes beside the changes that are here, and tells the model how to
    /// refer to it. Never fails.
    Task<ToolOutcome> propose(ToolCall call);
    void take(const QList<PreparedChatAction> &proposed);

    /// What waits for the learner also after the program has ended.
    Json kept() const;
    /// Throws when it can't be read, or can't be done any more.
    void takeUp(const Json &kept);

    bool isEmpty() const { return actions_.isEmpty(); }
    int size() const { return int(actions_.size()); }
    QList<ProposedChange> shown() const;
    /// Takes along what a wanted change needs, and drops what needs an unwanted one. If that is
    /// wanted again, what it dropped comes back.
    void select(int change, bool wanted);
    int selectedCount() const { return int(selected_.size()); }
    /// Gives what became of each, for the learner to read.
    Task<QString> carryOut(QString language, std::function<bool()> mayWrite);
    /// The same, should the program end before all are carried out.
    QString interrupted() const;

    /// Why the reply ended before everything was proposed.
    QString incomplete;
    /// The one that the reply answers.
    QString question;

signals:
    /// So many changes are done with.
    void settled(int count);

private:
    void want(int change);

    Session &session_;
    QList<PreparedChatAction> actions_;
    QSet<int> selected_;
    QHash<int, QSet<int>> dropped_;  // by the change that nobody wanted
    QList<ActionResult> results_;    // so far
    QString language_;               // to tell of them
};
