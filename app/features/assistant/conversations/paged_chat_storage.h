#pragma once
#include "config/preferences.h"
#include "core/json/json.h"

/// A stored conversation.
struct ChatRecord {
    Json about;                         // metadata: "sessionKey", "title" and so on
    std::optional<Json> messages = {};  // if unset, the stored ones stay

    QString body = {};  // ID of the stored chunks
    int chunks = 0;     // number of chunks
    int count = 0;      // number of messages
    int seen = 0;       // number of messages without tool calls
    std::optional<std::string> latestUserAt = {};

    QString key() const;
    bool operator==(const ChatRecord &) const = default;
};

/// Stores conversations in the preferences: an index in pages, and the messages of each
/// conversation in chunks. So the list needs no messages, and a change writes only its own
/// conversation and a page of the index.
class PagedChatStorage {
public:
    PagedChatStorage(Preferences &preferences, const QString &userId);

    const QList<ChatRecord> &all() const { return records_; }
    /// The conversation with this key, or null. Fast enough for many calls.
    const ChatRecord *find(const QString &key) const;
    /// Throws if a chunk is missing or unreadable.
    Json messages(const ChatRecord &record) const;
    /// The same as JSON text.
    QString text(const ChatRecord &record) const;
    /// Saves a conversation, replacing the one with the same key. Returns whether it was written.
    Task<bool> keep(ChatRecord changed);
    /// Additional texts by name, which are deleted together with the conversations.
    QString extraText(const QString &name) const;
    void saveExtraText(const QString &name, const QString &text);
    /// What follows the prefix in the names of the texts that have it.
    QStringList extraTexts(const QString &prefix) const;
    /// Deletes everything, including unreadable data.
    Task<bool> clear();

private:
    QString chunkKey(const QString &body, int number) const {
        return prefix_ + "body:" + body + ':' + QString::number(number);
    }
    QStringList chunks(const ChatRecord &record) const;
    void read();
    QStringList indexPages() const;
    bool readIndex(const QString &page);
    void take(const ChatRecord &record);
    bool forgetUnwritten();
    void recoverLost();
    void migrate(const QString &earlier);
    Task<bool> keepAll(QList<ChatRecord> changed);
    void write(ChatRecord &record, Preferences::Changes &changes) const;
    void writeIndex(QSet<qsizetype> pages, Preferences::Changes &changes);

    Preferences &preferences_;
    const QString prefix_, earlier_;
    QList<ChatRecord> records_;
    QHash<QString, qsizetype> places_;  // index in `records_` by key
    QString indexId_;                   // empty if the index must be rebuilt
    QStringList earlierIndex_;          // pages of the old index, to be deleted then
    mutable QSet<QString> unreadable_;  // IDs whose chunks must not be deleted
};
