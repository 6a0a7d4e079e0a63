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

    explicit PreferencesFile(const QString &folder);
    /// Opens the file and reads all of it. One that can't be understood is kept under another name, and an empty one begins.
    QMap<QString, QString> load();
    /// Returns when all changes are safe on the disk; otherwise none was made.
    void write(const Changes &changes);

private:
    QMap<QString, QString> open();
    void setAside();

    const QString path_;
    std::unique_ptr<sqlite3, int (*)(sqlite3 *)> database_;
};
