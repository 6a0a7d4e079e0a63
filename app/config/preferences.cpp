#include "preferences.h"
#include "core/background.h"
#include <QJsonArray>
#include <QJsonDocument>
#include <QLoggingCategory>

Q_LOGGING_CATEGORY(storeLog, "quelta.store", QtWarningMsg)

Preferences::Preferences(const QString &folder, Holder holder)
    : file_(folder), values_(holder == Another ? file_.loadReadOnly() : file_.load()) {
    writer_.setMaxThreadCount(1);
    // an empty write, which reports a damaged file, and a full or read-only disk, at once
    if (holder == ThisProgram) change({}).detach();
}
Preferences::~Preferences() {
    writer_.start([this] {
        if (!file_.unwritten().isEmpty()) file_.write({});
    });
}

std::optional<QString> Preferences::text(const QString &key) const {
    try {
        return read(key);
    } catch (const PreferencesFailure &failure) {
        if (!unreadable_.contains(key)) {
            qWarning("%s can't be read: %s", qPrintable(key), failure.what());
            unreadable_ += key;
            emit damaged();
        }
        return std::nullopt;
    }
}

std::optional<QString> Preferences::read(const QString &key) const {
    const auto found = values_.find(key);
    if (found == values_.end()) return std::nullopt;
    return *found ? *found : file_.read(key);
}

bool Preferences::flag(const QString &key, bool otherwise) const {
    const auto value = text(key);
    return value == "true" || (value != "false" && otherwise);
}

QStringList Preferences::list(const QString &key) const {
    QStringList list;
    for (const auto &each : QJsonDocument::fromJson(text(key).value_or("").toUtf8()).array())
        if (each.isString()) list += each.toString();
    return list;
}

QStringList Preferences::keys(const QString &prefix) const {
    QStringList keys;
    for (auto at = values_.lowerBound(prefix); at != values_.end() && at.key().startsWith(prefix);
        ++at)
        keys += at.key();
    return keys;
}

bool Preferences::isUnwritten(const QString &prefix) const {
    return std::ranges::any_of(unwritten_,
        [&](const QString &key) { return key.startsWith(prefix) && values_.contains(key); });
}

Task<bool> Preferences::setText(QString key, QString value) { return change({{key, value}}); }
Task<bool> Preferences::setFlag(QString key, bool value) {
    return change({{key, value ? "true" : "false"}});
}
Task<bool> Preferences::setList(QString key, QStringList value) {
    return change(
        {{key, QJsonDocument(QJsonArray::fromStringList(value)).toJson(QJsonDocument::Compact)}});
}
Task<bool> Preferences::remove(QString key) { return change({{key, std::nullopt}}); }

Task<bool> Preferences::purge(QString prefix) {
    Changes changes;
    for (const QString &key : keys(prefix)) changes[key] = std::nullopt;
    return store(changes, &PreferencesFile::purge);
}

Task<> Preferences::discard(QStringList keys) {
    if (keys.isEmpty()) co_return;
    Changes changes;
    for (const QString &key : keys) changes[key] = std::nullopt;
    co_await change(changes);
    emit damaged();
}

Task<bool> Preferences::change(Changes changes) { return store(changes, &PreferencesFile::write); }

Task<bool> Preferences::store(Changes changes, Write write) {
    for (const auto &[key, value] : changes.asKeyValueRange()) {
        if (value) values_[key] = *value;
        else values_.remove(key);
    }
    const auto [refusal, unwritten, isRescued] = co_await inBackground(
        [=, this] {
            const QString refusal = (file_.*write)(changes);
            return std::tuple(refusal, file_.unwritten(), file_.takeRescued());
        },
        writer_);
    if (isRescued) emit damaged();
    if (!changes.isEmpty())
        qCDebug(storeLog, "%s: %s", qPrintable(changes.keys().join(", ")),
            refusal.isEmpty() ? "safe" : qPrintable(refusal));
    if (unwritten.isEmpty()) retry.stop();
    else if (!retry.isActive()) retry.start();
    if (std::exchange(unwritten_, unwritten) != unwritten) emit unwrittenChanged();
    const bool before = std::exchange(refused_, !refusal.isEmpty() || !unwritten.isEmpty());
    if (refused_ && !before) emit refused(refusal);
    co_return refusal.isEmpty();
}
