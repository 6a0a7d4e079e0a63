#pragma once
#include "chat_attachment_files.h"
#include "paged_chat_storage.h"
#include "domain/assistant/chat_scope.h"
#include "stored_message.h"
#include <QUrl>

class Session;

/// What the list of conversations tells of one.
struct ChatSessionMeta {
    VALUE(ChatSessionMeta)
    QML_VALUE_TYPE(chatSessionMeta)
    FIELD(QString, key);
    FIELD(QString, title);
    FIELD(QString, scopeKind);    // "general", "word", "wordbook" or "quiz"
    OPTIONAL(QString, entityId);  // the word, wordbook or quiz that it is about
    FIELD(DateTime, updatedAt);
    FIELD(int, messageCount);
    FIELD(int, seenCount);  // without what was looked up between them
};
/// What a kept conversation is about, as far as that is kept.
ChatScope scopeForSessionMeta(const ChatSessionMeta &meta);

/// A question that isn't sent yet. Its files are still where the learner has them.
struct ChatDraft {
    QString text;
    QList<QUrl> files;
};

/// The learner's conversations on this device. A change holds at once and is written in the
/// background.
class ChatSessionStore : public QObject {
    Q_OBJECT
public:
    explicit ChatSessionStore(Session &session);

    /// All conversations, the newest first.
    QList<ChatSessionMeta> sessionIndex() const;
    std::optional<ChatSessionMeta> find(const QString &key) const;
    bool hasSession(const QString &key) const { return find(key).has_value(); }
    /// The one in which the learner wrote last.
    std::optional<ChatSessionMeta> lastConversation() const;
    /// From the first question on.
    QList<ChatMessage> load(const QString &key) const;

    /// Begins a conversation, unless there is one with this key. Without a title it is called by
    /// its kind, in the learner's language, until it gets one.
    void ensureSession(const QString &key, ChatScopeKind kind, const QString &title,
        const std::optional<QString> &entityId = {});
    bool isNamed(const QString &key) const;
    /// Replaces the messages. Tells whether they are safe on the disk; if not, they are tried again
    /// with the next change.
    Task<bool> save(QString key, QList<ChatMessage> messages);
    /// What is still under way in a conversation: the reply that grows and the questions that wait.
    /// It lies beside the conversation, so that it costs the same however long that is.
    void keepUnanswered(const QString &key, const QList<ChatMessage> &messages);
    QList<ChatMessage> unanswered(const QString &key) const;
    /// What the learner has begun to write, by the composer where it stands.
    void keepDraft(const QString &composer, const ChatDraft &draft);
    ChatDraft draft(const QString &composer) const;
    /// Changes that wait for the learner in a conversation.
    void keepProposed(const QString &key, const Json &changes);
    Json proposed(const QString &key) const;
    void renameSession(const QString &key, const QString &title);
    /// The language in which the assistant answers there: that of its first question, whatever is
    /// chosen later.
    QString resolveLanguage(const QString &key, const QString &fallback);
    /// Grants one attempt at a title to each conversation that still has its first.
    bool reserveAutomaticTitle(const QString &key);
    bool completeAutomaticTitle(const QString &key, const QString &title);

    Task<> saveAttachments(QString key, QHash<QString, QByteArray> files);
    Task<std::optional<QByteArray>> attachment(QString key, QString attachmentId) {
        return files_.read(key, attachmentId);
    }
    /// Where an attachment lies if it is still there.
    QString pathOf(const QString &key, const QString &attachmentId) const {
        return files_.pathOf(key, attachmentId);
    }

    /// All conversations as they are kept, and one of them with its "messages", if those can still
    /// be read. Whoever waits between two of them goes through the keys: a record holds until its
    /// conversation changes.
    QList<ChatRecord> records() const { return pages_.all(); }
    QStringList keys() const;
    std::optional<ChatRecord> record(const QString &key) const;
    std::optional<Json> conversation(const ChatRecord &record) const;
    /// Joins copies from elsewhere with the conversations here. Throws, and changes nothing, when
    /// one of them is no conversation.
    Task<bool> merge(QList<Json> copies);

    /// Forgets everything, and keeps nothing that comes later: the learner signs out.
    Task<> clear();
    bool isClosed() const { return closed_; }

signals:
    void changed();
    /// A conversation was joined with a copy from elsewhere.
    void merged(const QString &key);

private:
    using Edit = std::function<bool(ChatRecord &record)>;
    std::optional<Task<bool>> edit(const QString &key, const Edit &change);
    Task<bool> keep(const ChatRecord &record);
    Task<bool> join(Json copy);
    Task<> deleteFilesOf(QString userId);
    AttachmentLabels labels() const;
    QSet<QString> attachmentsThatWait(const QString &key) const;
    ChatSessionMeta metaOf(const ChatRecord &record) const;

    Session &session_;
    PagedChatStorage pages_;
    ChatAttachmentFiles files_;
    bool closed_ = false;
};
