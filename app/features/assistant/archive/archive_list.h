#pragma once
#include "data/api/ai_archive_api.h"
#include <QMap>

/// The list of archived conversations, with their revisions. The server sends it in pages of 20, so
/// thousands of conversations take hundreds of requests: only what may have changed is read again.
/// It doesn't say what another device has changed. So we first look where that is likely, and read
/// everything only if nothing has changed there.
class ArchiveList : public QObject {
public:
    /// `likely` returns the keys of conversations that other devices may have changed or added.
    ArchiveList(AiArchiveControllerClient client, std::function<QStringList()> likely)
        : client_(client), findLikely_(std::move(likely)) {}

    /// Must be called before reading, with the current state of the archive.
    void follow(const AiArchiveInfo &info);
    /// Reads all pages again from the next `follow` on.
    void forget();
    /// Reads the next page that may have changed. Returns nothing if there is none.
    Task<std::optional<AiArchivePage>> next();
    /// This device has uploaded a conversation. `before` and `after` are the states of the archive
    /// at the start and at the end of the upload.
    void uploaded(const QString &key, const AiArchiveInfo &before, const AiArchiveInfo &after);

    /// Whether the archive hasn't changed since the first page was read.
    bool isCurrent() const { return complete_ && likely_.isEmpty() && revision_ == latest_; }
    /// Whether only the likely pages were read after a change.
    bool mayHaveMissed() const { return mayHaveMissed_; }
    const QString &generation() const { return generation_; }
    std::optional<QString> revisionOf(const QString &key) const;
    int size() const { return int(entries_.size()); }

private:
    void restart();
    void take(const AiArchivePage &page);
    void takeLikely(const std::optional<QString> &cursor);
    struct Entry {
        QString revision;
        std::optional<QString> cursor;  // of its page
    };
    std::optional<QString> nextCursor() const;
    std::optional<QString> cursorOf(const QString &key) const;

    AiArchiveControllerClient client_;
    const std::function<QStringList()> findLikely_;
    QMap<QString, Entry> entries_;  // by conversation key
    QString generation_;
    QString revision_, latest_;     // of the archive: when the first page was read, and now
    bool complete_ = false;         // whether the last page was read
    std::optional<QString> after_;  // cursor of the next page until then
    QStringList uploaded_;          // conversations whose new revision is unknown
    QStringList likely_;            // conversations whose pages are still to be read after a change
    bool changeFound_ = false;      // of another device, since `latest_` is known
    bool wasComplete_ = false;      // otherwise every conversation is new
    bool mayHaveMissed_ = false;
    int size_ = 0;  // number of conversations in the archive
};
