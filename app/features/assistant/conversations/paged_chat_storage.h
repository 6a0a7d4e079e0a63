#pragma once
#include "config/preferences.h"
#include "core/json/json.h"

/// A conversation as it is kept.
struct ChatRecord {
    Json about;                         // all but its messages: "sessionKey", "title" and so on
    std::optional<Json> messages = {};  // new ones; without them those on the disk stay

    QString body = {};         // names the pieces on the disk,
    int pages = 0, count = 0;  // so many, with so many messages
    int seen = 0;              // and so many of these by the learner
    std::optional<std::string> latestUserAt = {};

    QString key() const;
    bool operator==(const ChatRecord &) const = default;
};

/// Keeps the conversations of one learner among the preferences: a head names the index, the index
/// tells of every conversation and where its messages lie, in pieces. So a list costs no messages,
/// and a change only its own conversation and a page of the index.
class PagedChatStorage {
public:
    PagedChatStorage(Preferences &preferences, const QString &userId);

    const QList<ChatRecord> &all() const { return records_; }
    /// The conversation with this key, or nothing. Many are asked for one after another.
    const ChatRecord *find(const QString &key) const;
    /// Throws when a piece is missing or can't be read.
    Json messages(const ChatRecord &record) const;
    /// Keeps these conversations, in the place of those with the same keys. Tells when all are safe
    /// on the disk.
    Task<bool> keep(QList<ChatRecord> changed);
    /// Texts that lie beside the conversations and go with them, by name.
    QString extraText(const QString &name) const;
    void saveExtraText(const QString &name, const QString &text);
    /// Removes everything, also what can't be read.
    Task<bool> clear();

private:
    QString piece(const QString &body, int number) const {
        return prefix_ + "body:" + body + ':' + QString::number(number);
    }
    QStringList pieces(const ChatRecord &record) const;
    void read();
    QStringList indexPages() const;
    bool readIndex(const QString &page);
    void take(const ChatRecord &record);
    bool forgetUnwritten();
    void recoverLost();
    void migrate(const QString &earlier);
    void write(ChatRecord &record, Preferences::Changes &changes) const;
    void writeIndex(QSet<qsizetype> pages, Preferences::Changes &changes);

    Preferences &preferences_;
    const QString prefix_, earlier_;
    QList<ChatRecord> records_;
    QHash<QString, qsizetype> places_;  // among them, by key
    QString indexId_;                   // none while the index has to be written anew
    QStringList earlierIndex_;          // its pages, which go then
    mutable QSet<QString> unreadable_;  // bodies: nothing of them is deleted
};
