#pragma once
#include "assistant_turn.h"
#include "attachment_draft.h"
#include "chat_session_store.h"
#include "core/rows.h"
#include "core/view_model.h"
#include <QElapsedTimer>
#include <QTimer>

/// The open conversation with the assistant. The tab and the sheet above other pages show the same
/// one.
class AssistantViewModel : public ViewModel {
    VIEW_MODEL(AssistantState)
    Q_PROPERTY(RowModel *rows READ rows CONSTANT FINAL)
public:
    explicit AssistantViewModel(Session &session);

    /// The transcript as `TranscriptRow`s: questions and replies, then the proposed changes, then
    /// what waits to be sent. What a reply gains while it is written changes its row only, never
    /// the `state`.
    RowModel *rows() { return &rows_; }
    /// Of a long conversation only the newest rows are there at first.
    Q_INVOKABLE void showOlder();

    /// Questions are being answered, or changes carried out. Until then the conversation stays
    /// open.
    bool isBusy() const { return state_.streaming || state_.running || !queue_.isEmpty(); }

    /// Sends a question. While another one is being answered it waits.
    Q_INVOKABLE void send(
        const QString &text, AttachmentDraft *attachments = nullptr, bool webSearch = false);
    /// Ends the reply that is being written. What was written stays.
    Q_INVOKABLE void stop();
    /// Asks the newest question again, whose reply failed or was stopped.
    Q_INVOKABLE void resend();

    /// Opens a conversation of the list, or begins one. While questions wait for their answers,
    /// those come first.
    Q_INVOKABLE void open(const QString &sessionKey);
    Q_INVOKABLE void openNew();
    /// Begins another one about the same.
    Q_INVOKABLE void openFurther() { openSession(state_.scope, newSessionKeyFor(state_.scope, momentNow())); }
    void openSession(ChatScope scope, QString sessionKey);
    /// The learner comes to the tab and has nothing to say yet: shows where they wrote last, unless
    /// they opened something themselves.
    Q_INVOKABLE void resumeLastConversation();

    /// Decides on the proposed changes: `selectChange` goes by their place in the `state`.
    Q_INVOKABLE void selectChange(int place, bool wanted);
    Q_INVOKABLE void confirmChanges();
    Q_INVOKABLE void discardChanges();

    /// Nothing is written, carried out or waits: the conversations may change otherwise.
    bool isIdle() const { return !isBusy() && queue_.isEmpty() && !changes(); }

private:
    struct Question {
        QString id, text;
        QList<AcceptedAttachment> attachments;
        bool webSearch;
        ChatScope scope;  // a quiz may have gone on to another card since
    };
    struct Conversation {
        ChatScope scope;
        QString key;
        bool operator==(const Conversation &) const = default;
    };
    Task<> answerAll();
    Task<> take(Question question);
    Task<> answer();
    ChatEngine *engineOf(AiModel model);
    Task<TurnPlan> plan();
    Task<> carryOut();
    std::shared_ptr<ProposedChanges> changes() const { return changes_.value(state_.sessionId); }
    void decide(const QString &outcome);
    Task<> giveTitle(AskModel ask, ChatMessage question, ChatMessage reply);

    void switchTo(Conversation next);
    void markWord(const QuizScope &quiz);
    void heedChoices();
    void readAnew();
    void keep();
    void show();
    void showTitle();
    void showReply();
    void reach(int stage);

    Session &session_;
    ChatSessionStore &store_;
    std::map<AiModel, std::unique_ptr<ChatEngine>> engines_;
    ChatTitleGenerator titles_;
    QList<ChatMessage> messages_;
    QList<Question> queue_;
    std::unique_ptr<AssistantTurn> turn_;
    // by conversation, until the learner decides
    QHash<QString, std::shared_ptr<ProposedChanges>> changes_;
    std::optional<Conversation> next_;  // opened while questions waited
    bool openedByHand_ = false;
    Rows<TranscriptRow> rows_{this};
    qsizetype hidden_ = 0;  // so many rows stand before them
    QTimer drawing_, silence_;
    QElapsedTimer kept_;
};
