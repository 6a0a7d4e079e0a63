#pragma once
#include <QMap>
#include <QString>
#include <memory>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <utility>

struct sqlite3;

/// Reading or writing the preferences failed.
struct PreferencesFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// What was to be read or written is damaged.
struct PreferencesDamaged : PreferencesFailure {
    using PreferencesFailure::PreferencesFailure;
};

/// The file of `Preferences`: an SQLite table, readable by its owner only.
class PreferencesFile {
public:
    /// New values by key; null removes the key.
    using Changes = QMap<QString, std::optional<QString>>;
    /// Values by key; null stands for a long text, such as a conversation, which `read` fetches.
    using Contents = QMap<QString, std::optional<QString>>;

    explicit PreferencesFile(const QString &folder);
    /// Opens or creates the file. A damaged one is renamed, and replaced by a new one with
    /// everything that was readable. Falls back to reading only if the disk is not writable.
    Contents load();
    /// Reads the file without writing or locking anything, so it works on a read-only disk and
    /// while another program has the file open.
    Contents loadReadOnly() const;
    std::optional<QString> read(const QString &key) const;
    /// Returns when the changes are synced to the disk, or the error. Failed changes are retried
    /// with the next write, which may be empty. May be called on another thread.
    QString write(const Changes &changes);
    /// The keys of failed changes. Only for the thread that writes.
    QStringList unwritten() const { return failed_.keys(); }
    /// Whether the file was damaged, and had to be replaced since the last call. Only for the
    /// thread that writes.
    bool takeRescued() { return std::exchange(rescued_, false); }
    /// Removes keys and all their traces, even on a full disk.
    QString purge(const Changes &removals);

private:
    using Database = std::unique_ptr<sqlite3, int (*)(sqlite3 *)>;
    Contents loadOrCreate();
    Contents open();
    Database openToWrite() const;
    Database connect(const char *how) const;
    Changes salvage() const;
    void rescue();
    void moveAside();
    QString store(const Changes &changes);
    QString removeWithoutLog(const Changes &removals);
    void dropFailed(const Changes &changes);
    void commit(const Changes &changes);

    const QString path_;
    Database reader_, writer_;    // separate connections, so that reads never wait for a write
    mutable std::mutex reading_;  // only guards replacing the connections
    Changes failed_;              // failed changes, to be retried
    bool rescued_ = false;
};
