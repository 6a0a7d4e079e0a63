#pragma once
#include "assistant_turn.h"
#include "attachment_check.h"
#include "chat_session_store.h"
#include <QElapsedTimer>
#include <QTimer>

/// One conversation with the assistant: what was said, what is being answered, and what waits. It
/// goes on whatever the learner looks at meanwhile.
class Conversation : public QObject {
    Q_OBJECT
public:
    Conversation(Session &session, ChatScope scope, const QString &key);
    ~Conversation() override;

    const QString key;
    const ChatScope &scope() const { return scope_; }
    /// The learner comes here. A quiz has gone on to another card since: the next question is about
    /// that one.
    void enter(ChatScope scope);

    /// From the first message to the reply that is being written.
    QList<ChatMessage> messages() const { return turn_ ? turn_->rows() : messages_; }
    const ChatMessage *growing() const { return turn_ ? &turn_->reply() : nullptr; }
    /// Questions that wait for an answer to those before them.
    QList<ChatMessage> waiting() const;
    /// Proposed by the newest reply, until the learner decides.
    const ProposedChanges *changes() const { return changes_.get(); }
    /// How far it has come. What only a screen knows, as the title, is left to whoever shows it.
    const AssistantState &state() const { return state_; }

    /// A question is being answered, or changes are carried out.
    bool isBusy() const { return state_.streaming || state_.running; }
    /// Nothing is left to do here, and nothing waits for the learner.
    bool isOver() const { return !isBusy() && !changes_ && (!titling_ || titling_->settled()); }

    /// While another question is being answered, this one waits.
    void send(const QString &text, const QList<AcceptedAttachment> &attachments = {},
        bool webSearch = false);
    /// Ends the reply that is being written. What was written stays.
    void stop();
    /// Asks the newest question again, whose reply failed or was stopped.
    void resend();

    void selectChange(int place, bool wanted);
    void confirmChanges();
    void discardChanges();

signals:
    void asked();
    void changed();     // there are other messages, or others wait
    void progressed();  // the state is another one
    void grown();       // the reply that is being written has another text

private:
    struct Question {
        ChatMessage message;
        ChatScope scope;
        Task<> filed;  // its attachments are on the disk
    };
    bool takeUpProposed();
    bool takeUpUnanswered();
    Task<> file(QHash<QString, QByteArray> files);
    Task<> answerAll();
    Task<> take(Question question);
    Task<> answer(ChatScope scope);
    Task<> answerAgain();
    ChatEngine *engineOf(AiModel model);
    Task<> giveTitle(AskModel ask, ChatMessage question, ChatMessage reply);
    Task<> carryOut();
    void decide(const ChatMessage &outcome);
    void conclude(const QString &question, const ChatMessage &outcome);
    ChatMessage nothingChanged() const;

    void markWord(const ChatScope &scope);
    void heedChoices();
    void readAnew();
    QString newestQuestion() const;
    void keep();
    void keepUnanswered();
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
    QList<Question> queue_;
    std::unique_ptr<AssistantTurn> turn_;
    std::optional<Task<>> titling_;
    std::shared_ptr<ProposedChanges> changes_;
    AssistantState state_;
    QTimer stallTimer_;
    QElapsedTimer kept_;
};
