#pragma once
#include "core/task.h"
#include "preferences_file.h"
#include <QThreadPool>

/// What the application remembers on this device, by key. A change is seen at once and stored in order; its task ends when the
/// change is safe on the disk. When it fails, the keys hold again what is stored.
class Preferences : public QObject {
public:
    using Changes = PreferencesFile::Changes;

    explicit Preferences(const QString &folder);

    /// Long texts are read from the disk, and a failure of that is thrown.
    std::optional<QString> text(const QString &key) const;
    bool flag(const QString &key, bool otherwise = false) const;
    QStringList list(const QString &key) const;
    QStringList keys(const QString &prefix) const;

    Task<> setText(QString key, QString value);
    Task<> setFlag(QString key, bool value);
    Task<> setList(QString key, QStringList value);
    Task<> remove(QString key);
    /// Stores several changes together or none of them.
    Task<> change(Changes changes);

private:
    void put(const QString &key, const std::optional<QString> &value);
    void settle(const Changes &changes, bool written);

    PreferencesFile file_;
    PreferencesFile::Contents values_;  // a long text comes from the file when it is asked for
    QHash<QString, int> unsettled_;     // how many changes of a key are still being written
    QThreadPool writer_;                // last: it finishes its work before the file closes
};
