#pragma once
#include <QMap>
#include <QString>
#include <memory>
#include <optional>
#include <stdexcept>

struct sqlite3;

/// A change that could not be stored, or preferences that could not be opened.
struct PreferencesFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// The preferences on the disk: one table that only the learner's own account may read.
class PreferencesFile {
public:
    /// What keys shall hold. A key without a text is removed.
    using Changes = QMap<QString, std::optional<QString>>;
    /// What keys hold. Long texts, as those of whole conversations, are left out.
    using Contents = QMap<QString, std::optional<QString>>;

    explicit PreferencesFile(const QString &folder);
    /// Opens the file. One that can't be understood is kept under another name, and an empty one begins.
    Contents load();
    std::optional<QString> read(const QString &key) const;
    /// Returns when all changes are safe on the disk; otherwise none was made. It may run in a thread of its own.
    void write(const Changes &changes);

private:
    using Database = std::unique_ptr<sqlite3, int (*)(sqlite3 *)>;
    Database connect() const;
    Contents open();
    void setAside();

    const QString path_;
    Database reader_, writer_;  // two, so that reading never waits for a write
};
