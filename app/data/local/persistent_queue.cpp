#include "persistent_queue.h"

PersistentQueue::PersistentQueue(Preferences &preferences, const QString &name,
    const std::function<bool(const QString &text)> &isReadable)
    : preferences_(preferences), prefix_(pendingKeyPrefix + name + '#') {
    const QStringList keys = preferences.keys(prefix_);
    if (!keys.isEmpty()) next_ = keys.last().mid(prefix_.size()).toLongLong() + 1;
    QStringList damaged;
    const auto read = [&](const QString &key) -> std::optional<QString> {
        try {
            return preferences.read(key).value_or("");
        } catch (const PreferencesDamaged &) {
            damaged += key;
        } catch (const PreferencesFailure &) {
            // unreadable now; retried at the next start
        }
        return std::nullopt;
    };
    for (const QString &key : keys)
        if (const auto text = read(key)) texts_[key] = *text;
    if (const QString list = pendingKeyPrefix + name; read(list)) migrateList(list);
    for (const auto &[key, text] : texts_.asKeyValueRange())
        if (!isReadable(text)) damaged += key;
    for (const QString &key : damaged) texts_.remove(key);
    preferences.discard(damaged).detach();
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
