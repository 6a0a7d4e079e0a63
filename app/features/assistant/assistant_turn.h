#pragma once
#include "assistant_state.h"
#include "background_execution.h"
#include "chat_title.h"
#include "proposed_changes.h"
#include "turn_plan.h"

/// The way from a question to its answer: asks the model, looks up what it wants to know, and asks
/// again.
class AssistantTurn : public QObject {
    Q_OBJECT
public:
    /// `rows` end with the question, and `reply` is the row for its answer.
    AssistantTurn(Session &session, AskModel ask, QList<ChatMessage> rows, ChatMessage reply);

    /// Ends once, whatever happens, and never fails. The reply tells how.
    Task<> run(Task<TurnPlan> plan);
    void stop() { halt(Halt::Learner); }

    const ChatMessage &reply() const { return reply_; }
    /// The conversation with all that was looked up, and the reply at its end.
    QList<ChatMessage> rows() const { return rows_ + QList{reply_}; }
    /// What the learner has to decide.
    const std::shared_ptr<ProposedChanges> &changes() const { return changes_; }

signals:
    void grown();             // the reply has another text
    void reached(int stage);  // an `AssistantStage`
    void lookedUp();          // there are new rows, worth keeping
    void called(const QString &tool, bool worked);

private:
    // Asleep: the system gives no more time in the background
    enum class Halt { None, Learner, Deadline, Asleep };
    void halt(Halt why);
    Task<> haltAfter(Run run, std::chrono::milliseconds time);
    /// Nobody waits for what they stopped: false when the work goes on by itself. So it may change
    /// nothing here: it gives what is to be taken.
    template <class T> Task<bool> finishes(Task<T> work);

    Task<> step();
    ChatTurnRequest nextRequest() const;
    Task<ChatReply> ask(ChatTurnRequest question);
    void carryOn(const ChatReply &answer);

    bool searchesWeb() const { return plan_.webSearch || publicQuery_; }
    bool searchPublicly(const ChatReply &answer);
    void readSearch(const ChatReply &answer);

    Task<> answerCalls(QList<ToolCall> calls);
    Task<ToolOutcome> answerTo(ToolCall call);
    Task<ToolOutcome> lookUp(ToolCall call);
    void take(const ToolOutcome &outcome);
    void keep(const QList<DictionaryEvidence> &evidence);

    Task<> wrapUp(QString code);
    Task<> endHalted(QString lastWords);
    void cancel();
    void complete(const ChatReply &answer);
    void fail(const QString &code);
    void say(const QString &text);

    Session &session_;
    const AskModel ask_;
    TurnPlan plan_;
    QList<ChatMessage> rows_;
    ChatMessage reply_;
    std::shared_ptr<ProposedChanges> changes_;
    std::optional<ChatMessage> publicQuery_;  // all that a public search is told
    // what the reply said before something was looked up
    QStringList carried_;
    QString said_;  // what it has said since
    QList<DictionaryEvidence> evidence_;
    std::optional<ChatContinuation> continuation_;
    int followUps_ = 0;
    Halt halted_ = Halt::None;
    LatestOnly deadlines_;
    ScopedStopSource request_;
    const AssistantBackgroundExecution background_;
};
