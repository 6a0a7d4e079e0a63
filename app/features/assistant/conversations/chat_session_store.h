#pragma once
#include "chat_attachment_files.h"
#include "paged_chat_storage.h"
#include "domain/assistant/chat_scope.h"
#include "stored_message.h"
#include <QUrl>

class Session;

/// The key of the draft in the assistant's tab.
inline const QString tabDraftKey = "tab";

/// A conversation in the list.
struct ChatSessionMeta {
    VALUE(ChatSessionMeta)
    QML_VALUE_TYPE(chatSessionMeta)
    FIELD(QString, key);
    FIELD(QString, title);
    FIELD(QString, scopeKind);    // "general", "word", "wordbook" or "quiz"
    OPTIONAL(QString, entityId);  // ID of the word, wordbook or quiz
    FIELD(DateTime, updatedAt);
    FIELD(int, messageCount);
    FIELD(int, seenCount);   // number of messages without tool calls
    FIELD(bool, unsent);     // has a draft or waiting questions, which are only on this device
    FIELD(bool, undecided);  // has proposed changes that need confirmation, only on this device
};
/// The scope of a stored conversation, as far as it was stored.
ChatScope scopeForSessionMeta(const ChatSessionMeta &meta);

/// An unsent question. `files` refer to the original files.
struct ChatDraft {
    QString text;
    QList<QUrl> files;
    QString sessionKey;  // the conversation in which it was written
    bool isEmpty() const { return text.trimmed().isEmpty() && files.isEmpty(); }
};

/// The conversations on this device. Changes take effect at once and are written in the background.
class ChatSessionStore : public QObject {
    Q_OBJECT
public:
    explicit ChatSessionStore(Session &session);

    /// Sorted by date, the latest first.
    QList<ChatSessionMeta> sessionIndex() const;
    std::optional<ChatSessionMeta> find(const QString &key) const;
    bool hasSession(const QString &key) const { return storage_.find(key); }
    /// The conversation with the latest question.
    std::optional<ChatSessionMeta> lastConversation() const;
    /// Starts with the first question.
    QList<ChatMessage> load(const QString &key) const;

    /// Creates a conversation unless it exists. Without a title, it gets the name of its scope in
    /// the current language.
    void ensureSession(const QString &key, ChatScopeKind kind, const QString &title,
        const std::optional<QString> &entityId = {});
    bool isNamed(const QString &key) const;
    /// Replaces the messages. Returns whether they were written; if not, that is retried with the
    /// next change.
    Task<bool> save(QString key, QList<ChatMessage> messages);
    /// Saves the streaming reply and queued questions separately, so that the cost doesn't depend
    /// on the length of the conversation.
    void saveUnanswered(const QString &key, const QList<ChatMessage> &messages);
    QList<ChatMessage> unanswered(const QString &key) const;
    /// The original files of the attachments of queued questions, by the ID of the question.
    void saveOriginals(const QString &key, const QHash<QString, QList<QUrl>> &files);
    QHash<QString, QList<QUrl>> originals(const QString &key) const;
    /// The draft in the tab has `tabDraftKey`, one in a sheet the key of its conversation.
    void saveDraft(const QString &key, const ChatDraft &draft);
    ChatDraft draft(const QString &key) const;
    /// Whether there are drafts or waiting questions, which are only on this device.
    bool hasUnsent() const;
    /// Proposed changes that need confirmation.
    void saveProposed(const QString &key, const Json &changes);
    Json proposed(const QString &key) const;
    /// Whether there are any, which are only on this device.
    bool hasUndecided() const { return !storage_.extraTexts("proposed:").isEmpty(); }
    /// Notes beyond the sign-out that the changes proposed for this question were deleted: the
    /// conversation may return as it was before.
    void noteDeletedProposal(const QString &question);
    bool isProposalDeleted(const QString &question) const;
    void renameSession(const QString &key, const QString &title);
    /// The language of replies, which is fixed by the first question.
    QString resolveLanguage(const QString &key, const QString &fallback);
    /// Returns true once per conversation that has no title yet.
    bool reserveAutomaticTitle(const QString &key);
    bool completeAutomaticTitle(const QString &key, const QString &title);

    Task<> saveAttachments(QString key, QHash<QString, QByteArray> files);
    Task<std::optional<QByteArray>> attachment(QString key, QString attachmentId) {
        return files_.read(key, attachmentId);
    }
    Task<bool> hasAttachments() { return files_.exist(); }
    /// The address of an attachment, if it exists.
    QUrl urlOf(const QString &key, const QString &attachmentId) const {
        return files_.urlOf(key, attachmentId);
    }

    /// In the current language.
    AttachmentLabels labels() const;

    /// Raw records, and a conversation with its "messages" if those are readable. When iterating
    /// asynchronously, use the keys: a record is only valid until its conversation changes.
    const QList<ChatRecord> &records() const { return storage_.all(); }
    QStringList keys() const;
    std::optional<ChatRecord> record(const QString &key) const;
    std::optional<Json> conversation(const ChatRecord &record) const;
    /// The same as JSON text, which another thread can parse: long ones take a while.
    std::optional<QByteArray> text(const ChatRecord &record) const;
    /// Merges copies from elsewhere, as JSON text, into the local conversations. Throws without any
    /// change if one of them is invalid.
    Task<bool> merge(QList<QByteArray> copies);

    /// Lets the next start complete `clear` if the program ends before.
    Task<> leave();
    /// Deletes everything at the sign-out, and ignores all later changes.
    Task<> clear();
    bool isClosed() const { return closed_; }

signals:
    void changed();
    /// A conversation was merged with a copy from elsewhere.
    void merged(const QString &key);
    /// The disk has lost messages of this conversation.
    void damaged(const QString &key) const;

private:
    using Edit = std::function<bool(ChatRecord &record)>;
    std::optional<Task<bool>> edit(const QString &key, const Edit &change);
    Task<bool> saveRecord(ChatRecord record);
    Task<bool> join(QString key, QByteArray copy);
    Task<> deleteFilesOf(QString userId);
    QSet<QString> attachmentsThatWait(const QString &key) const;
    std::optional<ChatSessionMeta> metaOf(const ChatRecord &record) const;
    QSet<QString> withUnsent() const;

    Session &session_;
    PagedChatStorage storage_;
    ChatAttachmentFiles files_;
    bool closed_ = false;
};
