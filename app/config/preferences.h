#pragma once
#include "core/task.h"
#include "preferences_file.h"
#include <QThreadPool>

/// What the application remembers on this device, by key. A change holds at once, whatever the disk
/// does, and is stored in order.
class Preferences : public QObject {
    Q_OBJECT
public:
    using Changes = PreferencesFile::Changes;

    /// What another program holds is only read, as it stood when that one began.
    enum Holder { ThisProgram, Another };
    explicit Preferences(const QString &folder, Holder holder = ThisProgram);
    ~Preferences() override;

    /// Long texts are read from the disk, and a failure of that is thrown.
    std::optional<QString> text(const QString &key) const;
    bool flag(const QString &key, bool otherwise = false) const;
    QStringList list(const QString &key) const;
    QStringList keys(const QString &prefix) const;

    /// Each tells in the end whether the change is safe on the disk. One that the disk refuses is
    /// tried again with those that follow.
    Task<bool> setText(QString key, QString value);
    Task<bool> setFlag(QString key, bool value);
    Task<bool> setList(QString key, QStringList value);
    Task<bool> remove(QString key);
    /// Removes all keys that begin so, and leaves no trace of them on the disk.
    Task<bool> erase(QString prefix);
    /// Stores several changes together or none of them.
    Task<bool> change(Changes changes);

signals:
    /// The disk has begun to refuse changes: without room on it they are forgotten when the program
    /// ends.
    void refused(const QString &reason);

private:
    using Write = QString (PreferencesFile::*)(const Changes &changes);
    Task<bool> store(Changes changes, Write write);

    PreferencesFile file_;
    PreferencesFile::Contents values_;  // a long text comes from the file when it is asked for
    bool refused_ = false;
    QThreadPool writer_;  // last: it finishes its work before the file closes
};
