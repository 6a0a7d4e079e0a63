#pragma once
#include "core/rows.h"
#include "core/single_shot_timer.h"
#include "core/view_model.h"
#include "features/assistant/attachments/attachment_draft.h"
#include "open_conversations.h"

/// A displayed conversation. The tab has one view model, and each sheet its own.
class AssistantViewModel : public ViewModel {
    VIEW_MODEL(AssistantState)
    Q_PROPERTY(RowModel *rows READ rows CONSTANT FINAL)
    Q_PROPERTY(bool whole READ isWhole NOTIFY wholeChanged FINAL)
public:
    /// Opens the latest conversation.
    explicit AssistantViewModel(Session &session);
    AssistantViewModel(Session &session, const ChatScope &scope, const QString &sessionKey);

    /// The transcript as `TranscriptRow`s: messages, proposed changes, and queued questions. A
    /// streaming reply only updates its row, not the `state`.
    RowModel *rows() { return &rows_; }
    /// Adds older rows, since a long conversation starts with only the latest ones. Must not change
    /// the `state`, because the page may call this while it handles a change of it.
    Q_INVOKABLE void showOlder();
    bool isWhole() const { return !hidden_; }

    /// Whether a reply is being generated or changes are being applied.
    bool isBusy() const { return open_->isBusy(); }

    /// Sends a question, or queues it while another one is being answered.
    Q_INVOKABLE void send(
        const QString &text, AttachmentDraft *attachments = nullptr, bool webSearch = false);
    /// Sends a question that was still queued at the end of the program or after `stop`.
    Q_INVOKABLE void sendWaiting(const QString &id) { open_->sendWaiting(id); }
    /// Removes a question from the queue, and returns the original files of its attachments.
    Q_INVOKABLE QList<QUrl> withdraw(const QString &id) { return open_->withdraw(id); }
    /// The stored attachments of a question, or of the one that a reply answers. Tells the learner
    /// if some are only on another device.
    Q_INVOKABLE QList<QUrl> filesAskedWith(const QString &message) const;
    /// Stops the reply, whose text is kept, and the queue.
    Q_INVOKABLE void stop() { open_->stop(); }
    /// Repeats the latest question after its reply failed or was stopped.
    Q_INVOKABLE void resend() { open_->resend(); }

    /// Opens a conversation, or a new one if there is none with this key, as before its first
    /// question. The previous one continues in the background.
    Q_INVOKABLE void open(const QString &sessionKey);
    Q_INVOKABLE void openNew();
    /// Starts another conversation with the same scope.
    Q_INVOKABLE void openFurther() {
        openSession(open_->scope(), newSessionKeyFor(open_->scope(), momentNow()));
    }
    void openSession(ChatScope scope, QString sessionKey);
    /// Opens the latest conversation when the learner switches to the tab without a question,
    /// unless another one was opened by hand, or the open one has changes to decide on or a reply
    /// that the learner may not have seen.
    Q_INVOKABLE void resumeLastConversation();

    /// Decisions on the proposed changes. The index is that in the `state`.
    Q_INVOKABLE void selectChange(int place, bool wanted) { open_->selectChange(place, wanted); }
    Q_INVOKABLE void confirmChanges() { open_->confirmChanges(); }
    Q_INVOKABLE void discardChanges() { open_->discardChanges(); }

signals:
    void wholeChanged();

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
    bool awaited_ = false;  // the learner hasn't returned since the last question here
    Rows<TranscriptRow> rows_{this};
    qsizetype hidden_ = 0;  // number of older rows that aren't shown yet
    // at most one update per frame at 30 fps
    SingleShotTimer throttle_{std::chrono::milliseconds(33), [this] { showReply(); }};
};
