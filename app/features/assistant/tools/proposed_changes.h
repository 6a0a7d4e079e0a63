#pragma once
#include "chat_action.h"
#include "features/ai/chat/chat_turn.h"
#include "features/assistant/assistant_state.h"

/// The proposed changes of a reply, until the learner has decided.
class ProposedChanges : public QObject {
    Q_OBJECT
public:
    explicit ProposedChanges(Session &session) : session_(session) {}

    /// Validates the changes of a call, and returns the references to them for the model. Never
    /// throws.
    Task<ToolOutcome> propose(ToolCall call);
    void take(const QList<PreparedChatAction> &proposed);

    /// JSON for storage, so that changes can be confirmed after a restart.
    Json toJson() const;
    /// Restores stored changes. Throws if they are invalid or no longer possible.
    void restore(const Json &kept);

    bool isEmpty() const { return actions_.isEmpty(); }
    int size() const { return int(actions_.size()); }
    QList<ProposedChange> shown() const;
    /// Selecting a change also selects those that it depends on. Deselecting it deselects its
    /// dependents, which return when it is selected again.
    void select(int change, bool wanted);
    int selectedCount() const { return size() - int(deselected_.size()); }
    /// Applies the selected changes and returns a report for the learner. Throws if there is no
    /// connection; then they can be applied later.
    Task<QString> apply(QString language, std::function<bool()> mayWrite);
    /// Error code if the turn ended before all changes were proposed.
    QString incomplete;
    /// ID of the question.
    QString question;

signals:
    /// There is a connection, and the first change follows.
    void begun();
    /// `count` changes have been processed.
    void settled(int count);

private:
    void want(int change);
    QString interrupted() const;

    Session &session_;
    QList<PreparedChatAction> actions_;
    // by deselected change: the one that the learner deselected, itself or one that it depends on
    QHash<int, int> deselected_;
    QList<ActionResult> results_;  // of the changes processed so far
    QString language_;             // language of the report, once the first change has begun
};
