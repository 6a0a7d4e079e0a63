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
    /// Reads all pages again.
    void forget();
    /// Reads the next page that may have changed. Returns nothing if there is none.
    Task<std::optional<AiArchivePage>> next();
    /// This device has uploaded a conversation. `before` and `after` are the states of the archive
    /// at the start and at the end of the upload.
    void uploaded(const QString &key, const AiArchiveInfo &before, const AiArchiveInfo &after);
    /// Then reads the revision that the conversation has got. Empty if another device has changed
    /// the archive since: it may be a later one.
    Task<QString> readUploaded(QString key);

    /// Whether the archive hasn't changed since the first page was read.
    bool isCurrent() const { return !isReading() && revision_ == latest_; }
    /// Whether only the likely pages were read after a change.
    bool mayHaveMissed() const { return state_ == Probable; }
    const QString &generation() const { return generation_; }
    const QString &revision() const { return revision_; }
    /// Empty if this device has uploaded the conversation and hasn't read its page since.
    std::optional<QString> revisionOf(const QString &key) const;
    int size() const { return int(entries_.size()); }

private:
    enum State {
        ReadingAll,
        ReadingLikely,  // after a change of another device
        Probable,       // that change was found on the likely pages, but there may be more
        Complete
    };
    bool isReading() const { return state_ == ReadingAll || state_ == ReadingLikely; }
    void take(const AiArchivePage &page, const std::optional<QString> &cursor);
    std::optional<QString> cursorOf(const QString &key) const;

    AiArchiveControllerClient client_;
    const std::function<QStringList()> findLikely_;
    struct Entry {
        QString revision;
        std::optional<QString> cursor;  // of its page
    };
    QMap<QString, Entry> entries_;  // by conversation key
    QString generation_;
    QString revision_, latest_;  // of the archive: when the first page was read, and now
    QString changeFound_;  // the latest revision for which a change of another device was found
    State state_ = ReadingAll;
    std::optional<QString> after_;  // cursor of the next page while reading all
    QStringList sought_;            // otherwise, conversations whose pages are still to be read
    int size_ = 0;                  // number of conversations in the archive
};
