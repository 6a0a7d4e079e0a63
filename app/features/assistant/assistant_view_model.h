#pragma once
#include "attachment_draft.h"
#include "core/rows.h"
#include "core/view_model.h"
#include "open_conversations.h"

/// The conversation with the assistant that is on screen. The tab has one of these, and each sheet
/// above another page its own.
class AssistantViewModel : public ViewModel {
    VIEW_MODEL(AssistantState)
    Q_PROPERTY(RowModel *rows READ rows CONSTANT FINAL)
public:
    /// Begins where the learner wrote last.
    explicit AssistantViewModel(Session &session);
    AssistantViewModel(Session &session, const ChatScope &scope, const QString &sessionKey);

    /// The transcript as `TranscriptRow`s: questions and replies, then the proposed changes, then
    /// what waits to be sent. What a reply gains while it is written changes its row only, never
    /// the `state`.
    RowModel *rows() { return &rows_; }
    /// Of a long conversation only the newest rows are there at first. This may be called while the
    /// page takes in another `state`, and leaves that alone.
    Q_INVOKABLE void showOlder();

    /// A question is being answered here, or changes are carried out.
    bool isBusy() const { return open_->isBusy(); }

    /// Sends a question. While another one is being answered it waits.
    Q_INVOKABLE void send(
        const QString &text, AttachmentDraft *attachments = nullptr, bool webSearch = false);
    /// Ends the reply that is being written. What was written stays.
    Q_INVOKABLE void stop() { open_->stop(); }
    /// Asks the newest question again, whose reply failed or was stopped.
    Q_INVOKABLE void resend() { open_->resend(); }

    /// Opens a conversation of the list, or begins one. What the one before is doing goes on.
    Q_INVOKABLE void open(const QString &sessionKey);
    Q_INVOKABLE void openNew();
    /// Begins another one about the same.
    Q_INVOKABLE void openFurther() {
        openSession(open_->scope(), newSessionKeyFor(open_->scope(), momentNow()));
    }
    void openSession(ChatScope scope, QString sessionKey);
    /// The learner comes to the tab and has nothing to say yet: shows where they wrote last, unless
    /// they have opened something themselves since.
    Q_INVOKABLE void resumeLastConversation();

    /// Decides on the proposed changes: `selectChange` goes by their place in the `state`.
    Q_INVOKABLE void selectChange(int place, bool wanted) { open_->selectChange(place, wanted); }
    Q_INVOKABLE void confirmChanges() { open_->confirmChanges(); }
    Q_INVOKABLE void discardChanges() { open_->discardChanges(); }

private:
    void switchTo(const ChatScope &scope, const QString &key);
    void show();
    void showRows(QList<TranscriptRow> rows, bool older = false);
    void showState();
    bool hasNewReply() const;
    void showReply();

    Session &session_;
    ChatSessionStore &store_;
    OpenConversations &all_;
    std::shared_ptr<Conversation> open_;
    bool openedByHand_ = false;
    Rows<TranscriptRow> rows_{this};
    qsizetype hidden_ = 0;  // so many rows stand before them
    QTimer throttleTimer_;
};
