#include "persistent_queue.h"

PersistentQueue::PersistentQueue(Preferences &preferences, const QString &name)
    : preferences_(preferences), prefix_(pendingKeyPrefix + name + '#') {
    const QStringList keys = preferences.keys(prefix_);
    if (!keys.isEmpty()) next_ = keys.last().mid(prefix_.size()).toLongLong() + 1;
    try {
        for (const QString &key : keys) texts_[key] = preferences.text(key).value_or("");
        migrateList(pendingKeyPrefix + name);
    } catch (const PreferencesFailure &) {
        // unreadable now; retried at the next start
    }
}

/// Migrates from earlier versions, which stored the queue as one list.
void PersistentQueue::migrateList(const QString &list) {
    Preferences::Changes changes;
    for (const QString &text : preferences_.list(list))
        if (!contains(text)) changes[insert(text)] = text;
    if (changes.isEmpty()) return;
    changes[list] = std::nullopt;
    preferences_.change(changes).detach();
}

/// Returns the key of the new entry.
QString PersistentQueue::insert(const QString &text) {
    const QString key = prefix_ + QString::number(next_++).rightJustified(10, '0');
    texts_[key] = text;
    return key;
}

Task<> PersistentQueue::add(QStringList texts) {
    Preferences::Changes changes;
    for (const QString &text : texts)
        if (!contains(text)) changes[insert(text)] = text;
    if (!changes.isEmpty()) co_await preferences_.change(changes);
}

Task<> PersistentQueue::remove(QString text) {
    const QString key = texts_.key(text);
    if (texts_.remove(key)) co_await preferences_.remove(key);
}

Task<> PersistentQueue::clear() {
    Preferences::Changes changes;
    for (const QString &key : texts_.keys()) changes[key] = std::nullopt;
    texts_.clear();
    co_await preferences_.change(changes);
}
