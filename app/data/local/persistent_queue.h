#pragma once
#include "config/preferences.h"

/// Texts that wait on this device, each stored by itself: a change costs the same however many
/// there are.
class PersistentQueue : public QObject {
public:
    PersistentQueue(Preferences &preferences, const QString &name);

    QStringList all() const { return texts_.values(); }  // in the order in which they came
    bool contains(const QString &text) const { return !texts_.key(text).isEmpty(); }
    /// Adds a text that is not there yet. This and the removal end when they are safe on the disk,
    /// or when the disk refuses them.
    Task<> add(QString text);
    Task<> remove(QString text);
    Task<> clear();

private:
    void takeApart(const QString &list);
    QString put(const QString &text);

    Preferences &preferences_;
    const QString prefix_;
    QMap<QString, QString> texts_;  // by their keys in the preferences
    qint64 next_ = 0;
};
