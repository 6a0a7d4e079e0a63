#pragma once
#include "core/single_shot_timer.h"
#include "features/assistant/attachments/attachment_check.h"
#include "unfinished_work.h"

/// A conversation with the assistant: its messages, the current reply, and a queue of questions.
/// Continues in the background.
class Conversation : public QObject {
    Q_OBJECT
public:
    Conversation(Session &session, ChatScope scope, const QString &key);
    ~Conversation() override;

    const QString key;
    const ChatScope &scope() const { return scope_; }
    /// Called when the learner opens the conversation. The next question of a quiz may be about
    /// another card.
    void enter(ChatScope scope);

    /// All messages, including the streaming reply.
    QList<ChatMessage> messages() const { return work_.turn ? work_.turn->rows() : messages_; }
    std::optional<ChatMessage> growing() const {
        return work_.turn ? std::optional(work_.turn->reply()) : std::nullopt;
    }
    /// Questions in the queue.
    QList<ChatMessage> waiting() const;
    /// Whether a question in the queue is only sent by `sendWaiting`.
    bool isHeld(const QString &id) const;
    /// Proposed by a reply on this device and not yet decided.
    const ProposedChanges *changes() const { return work_.changes.get(); }
    /// Whether another device has continued the conversation since `changes` were proposed.
    bool isContinued() const;
    /// Whether the latest reply has proposed changes that only another device can apply.
    bool isAwaitedElsewhere() const;
    /// Whether its messages on this device are lost. What is asked next is kept.
    bool isUnreadable() const;
    /// The state without what depends on the view, such as the title.
    const AssistantState &state() const { return state_; }

    /// A reply is being generated or changes are being applied.
    bool isBusy() const { return state_.streaming || state_.running; }
    /// Nothing is running and no decision is pending.
    bool isIdle() const {
        return !isBusy() && !work_.changes && (!titling_ || titling_->settled());
    }

    /// Queued while another question is being answered. Otherwise it is the next one, also if
    /// others wait.
    void send(const QString &text, const QList<AcceptedAttachment> &attachments = {},
        bool webSearch = false);
    /// Continues the queue with this question. Others that were held back stay so.
    void sendWaiting(const QString &id);
    /// Removes a question from the queue, and returns the original files of its attachments.
    QList<QUrl> withdraw(const QString &id);
    /// Stops the reply, whose text is kept, and holds back the questions in the queue.
    void stop();
    /// Repeats the latest question after its reply failed or was stopped.
    void resend();

    void selectChange(int place, bool wanted);
    void confirmChanges();
    void discardChanges();

signals:
    void asked();
    void changed();     // messages or queue have changed
    void progressed();  // the state has changed
    void grown();       // the text of the streaming reply has changed

private:
    using Question = QuestionQueue::Question;
    bool rejectDeleted();
    Task<> file(QHash<QString, QByteArray> files);
    Task<> runQueue();
    bool mayContinue() const;
    Task<> ask(Question question);
    Task<> retry(ChatMessage earlier);
    Task<> runTurn(ChatScope scope, ChatMessage earlier = {});
    void startTurn(AiModel model, AskModel ask, bool webSearch, ChatMessage earlier);
    ChatMessage finishTurn();
    ChatEngine *engineOf(AiModel model);
    Task<> generateTitle(AskModel ask, ChatMessage question, ChatMessage reply);
    Task<> applyChanges();
    void finishChanges(const QString &outcome);
    void postponeChanges();
    void reject(const QString &question, const QString &outcome = {});
    void insertOutcome(const QString &question, const QString &outcome);
    QString language() const;
    QString nothingChanged() const;

    bool markQuizWord(const ChatScope &scope);
    std::optional<QString> markedQuizWord() const;
    bool canResend() const;
    bool lacksAttachment() const;
    void concludeProposals();
    void applySettings();
    void reload();
    void save();
    void grow();
    void reach(int stage);
    void progress(auto edit) {
        edit(state_);
        emit progressed();
    }

    Session &session_;
    ChatSessionStore &store_;
    ChatScope scope_;
    std::map<AiModel, std::unique_ptr<ChatEngine>> engines_;
    ChatTitleGenerator titles_;
    QList<ChatMessage> messages_;
    UnfinishedWork work_;
    std::optional<Task<>> titling_;
    AssistantState state_;
    SingleShotTimer stallTimer_{std::chrono::minutes(1),
        [this] { progress([](AssistantState &state) { state.slow = true; }); }};
};
