#pragma once
#include "config/preferences.h"

/// What the keys of all queues begin with. They have what learners have done and the server doesn't
/// know yet, so they are asked before Quelta closes if these keys are unwritten.
inline constexpr auto pendingKeyPrefix = "quelta_pending_";

/// A queue of texts on this device. Each is stored separately, so that a change doesn't cost more
/// in a long queue.
class PersistentQueue : public QObject {
public:
    /// Discards and reports texts that are damaged or that `isReadable` refuses.
    PersistentQueue(
        Preferences &preferences, const QString &name,
        const std::function<bool(const QString &text)> &isReadable = [](auto &) { return true; });

    QStringList all() const { return texts_.values(); }  // the oldest first
    bool contains(const QString &text) const { return !texts_.key(text).isEmpty(); }
    /// Adds texts unless they are there already. Changes complete when they are written, or when
    /// that fails.
    Task<> add(QStringList texts);
    Task<> remove(QString text);
    Task<> clear();

private:
    void migrateList(const QString &list);
    QString insert(const QString &text);

    Preferences &preferences_;
    const QString prefix_;
    QMap<QString, QString> texts_;  // by key
    qint64 next_ = 0;
};
