#pragma once
#include "core/single_shot_timer.h"
#include "core/task.h"
#include "preferences_file.h"
#include <QThreadPool>

/// Key-value store on this device. Changes take effect at once and are written in the background,
/// in order.
class Preferences : public QObject {
    Q_OBJECT
public:
    using Changes = PreferencesFile::Changes;

    /// `Another`: the store is locked by another program, so this is a read-only snapshot.
    enum Holder { ThisProgram, Another };
    explicit Preferences(const QString &folder, Holder holder = ThisProgram);
    ~Preferences() override;

    /// Long texts are read from the disk on each call. One that can't be read counts as missing,
    /// and is reported.
    std::optional<QString> text(const QString &key) const;
    /// The same, but throws if a text can't be read. For who deletes what is damaged.
    std::optional<QString> read(const QString &key) const;
    bool flag(const QString &key, bool otherwise = false) const;
    QStringList list(const QString &key) const;
    QStringList keys(const QString &prefix) const;

    /// Whether the disk has refused a value with this prefix, so that it is only in memory.
    bool isUnwritten(const QString &prefix) const;

    /// The result tells whether the change was written. A failed write is retried with the next
    /// one, or after 10 seconds.
    Task<bool> setText(QString key, QString value);
    Task<bool> setFlag(QString key, bool value);
    Task<bool> setList(QString key, QStringList value);
    Task<bool> remove(QString key);
    /// Deletes all keys with this prefix, including their traces in the log and in backups.
    Task<bool> purge(QString prefix);
    /// Removes damaged values and reports them.
    Task<> discard(QStringList keys);
    /// Writes all changes in one transaction.
    Task<bool> change(Changes changes);

    /// Retries failed writes. Tests don't wait for it.
    SingleShotTimer retry{std::chrono::seconds(10), [this] { change({}).detach(); }};

signals:
    /// Writing has started to fail. Unwritten changes are lost if it still fails when the program
    /// ends.
    void refused(const QString &reason);
    /// The file or some of its values were damaged, so that some may be missing or old.
    void damaged() const;
    void unwrittenChanged();

private:
    using Write = QString (PreferencesFile::*)(const Changes &changes);
    Task<bool> store(Changes changes, Write write);

    PreferencesFile file_;
    PreferencesFile::Contents values_;  // null for a long text, which `text` reads from the file
    QStringList unwritten_;             // keys
    bool refused_ = false;
    mutable QSet<QString> unreadable_;  // keys that were reported
    QThreadPool writer_;  // last: its destructor finishes the writes before the file closes
};
