#pragma once
#include "assistant_state.h"
#include "background_execution.h"
#include "core/scoped_stop_source.h"
#include "features/assistant/conversations/chat_title.h"
#include "features/assistant/tools/proposed_changes.h"
#include "turn_plan.h"

/// Generates the reply to a question: sends requests and executes tool calls until the reply is
/// complete.
class AssistantTurn : public QObject {
    Q_OBJECT
public:
    /// `rows` end with the question. `reply` is the message to fill. `earlier` is what an attempt
    /// before this one has written.
    AssistantTurn(Session &session, AskModel ask, QList<ChatMessage> rows, ChatMessage reply,
        ChatMessage earlier = {});

    /// Never throws. The result is in `reply`.
    Task<> run(Task<TurnPlan> plan);
    void stop() { stopFor(StopReason::Learner); }

    /// With the text of the earlier attempt until there is another, and if this one fails sooner.
    ChatMessage reply() const { return replyAt(reply_.status); }
    /// The reply to keep if the program ends now.
    ChatMessage interrupted() const { return replyAt(ChatMessageStatus::cancelled); }
    /// The conversation with tool results and the reply.
    QList<ChatMessage> rows() const { return rows_ + QList{reply()}; }
    /// The changes that need confirmation.
    const std::shared_ptr<ProposedChanges> &changes() const { return changes_; }

signals:
    void grown();             // the text of the reply has changed
    void reached(int stage);  // an `AssistantStage`
    void toolResultsAdded();  // there are new tool results to save
    void called(const QString &tool, bool worked);

private:
    // `Suspended`: the system suspends background work
    enum class StopReason { None, Learner, Deadline, Suspended };
    void stopFor(StopReason why);
    Task<> stopAfter(Run run, std::chrono::milliseconds time);
    /// Waits for `work` until the turn is stopped. Returns false then, though `work` continues: so
    /// it must return its results instead of changing members.
    template <class T> Task<bool> finishes(Task<T> work);

    Task<> step();
    ChatTurnRequest nextRequest() const;
    Task<ChatReply> ask(ChatTurnRequest question);
    void continueAfter(const ChatReply &answer);

    bool searchesWeb() const { return plan_.webSearch || publicQuery_; }
    bool searchPublicly(const ChatReply &answer);
    void readSearch(const ChatReply &answer);

    Task<> answerCalls(QList<ToolCall> calls);
    Task<ToolOutcome> answerTo(ToolCall call);
    Task<ToolOutcome> lookUp(ToolCall call);
    void take(const ToolOutcome &outcome);
    void addEvidence(const QList<DictionaryEvidence> &evidence);

    Task<> wrapUp(QString code);
    Task<> finishStopped(QString lastWords);
    void cancel();
    void complete(const ChatReply &answer);
    void fail(const QString &code);
    void say(const QString &text);
    ChatMessage replyAt(ChatMessageStatus status) const;

    Session &session_;
    const AskModel ask_;
    TurnPlan plan_;
    QList<ChatMessage> rows_;
    ChatMessage reply_;
    const ChatMessage earlier_;
    std::shared_ptr<ProposedChanges> changes_;
    std::optional<ChatMessage> publicQuery_;  // the query, if this is a public web search
    // text of the reply before tool calls
    QStringList earlierText_;
    QString text_;  // text since the last tool call
    QList<DictionaryEvidence> evidence_;
    std::optional<ChatContinuation> continuation_;
    int followUps_ = 0;
    StopReason stopReason_ = StopReason::None;
    LatestOnly deadlines_;
    std::unique_ptr<ScopedStopSource> request_ = std::make_unique<ScopedStopSource>();
    const AssistantBackgroundExecution background_;
};
