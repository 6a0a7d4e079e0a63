#pragma once
#include <QMap>
#include <QString>
#include <memory>
#include <mutex>
#include <optional>
#include <stdexcept>

struct sqlite3;

/// Preferences that could not be read or stored.
struct PreferencesFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// The preferences on the disk: one table that only the learner's own account may read.
class PreferencesFile {
public:
    /// What keys shall hold. A key without a text is removed.
    using Changes = QMap<QString, std::optional<QString>>;
    /// What keys hold. Long texts, such as whole conversations, are left out.
    using Contents = QMap<QString, std::optional<QString>>;

    explicit PreferencesFile(const QString &folder);
    /// Opens the file. A damaged one is kept under another name, and a new one begins with all that
    /// could be read. From a disk that takes nothing it is read all the same.
    Contents load();
    /// Reads the file also where nothing can be written beside it, or another program holds it.
    Contents loadAsItLies() const;
    std::optional<QString> read(const QString &key) const;
    /// Returns when the changes are safe on the disk, or tells why none of them is; then they are
    /// tried again with the next ones. It may run in a thread of its own.
    QString write(const Changes &changes);
    /// The last chance of what there was no room for.
    void writeRefused();
    /// Removes keys, with every trace of them, also where there is no room left.
    QString erase(const Changes &removals);

private:
    using Database = std::unique_ptr<sqlite3, int (*)(sqlite3 *)>;
    Contents loadOrBegin();
    Contents open();
    Database openToWrite() const;
    Database connect(const char *how) const;
    Changes remains() const;
    void rescue();
    void setAside();
    QString store(const Changes &changes);
    QString removeWithoutLog(const Changes &removals);
    void forgetRefused(const Changes &changes);
    void commit(const Changes &changes);

    const QString path_;
    Database reader_, writer_;    // two, so that reading never waits for a write
    mutable std::mutex reading_;  // but for a new file
    Changes refused_;             // what there was no room for yet
};
