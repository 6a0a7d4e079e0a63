#include "preferences.h"
#include "core/background.h"
#include <QJsonArray>
#include <QJsonDocument>

Preferences::Preferences(const QString &folder) : file_(folder), values_(file_.load()) { writer_.setMaxThreadCount(1); }

std::optional<QString> Preferences::text(const QString &key) const {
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
    for (const QJsonValue &each : QJsonDocument::fromJson(text(key).value_or("").toUtf8()).array())
        if (each.isString()) list += each.toString();
    return list;
}

QStringList Preferences::keys(const QString &prefix) const {
    QStringList keys;
    for (auto at = values_.lowerBound(prefix); at != values_.end() && at.key().startsWith(prefix); ++at) keys += at.key();
    return keys;
}

Task<> Preferences::setText(QString key, QString value) { return change({{key, value}}); }
Task<> Preferences::setFlag(QString key, bool value) { return change({{key, value ? "true" : "false"}}); }
Task<> Preferences::setList(QString key, QStringList value) {
    return change({{key, QJsonDocument(QJsonArray::fromStringList(value)).toJson(QJsonDocument::Compact)}});
}
Task<> Preferences::remove(QString key) { return change({{key, std::nullopt}}); }

Task<> Preferences::change(Changes changes) {
    for (const auto &[key, value] : changes.asKeyValueRange()) {
        ++unsettled_[key];
        put(key, value);
    }
    try {
        co_await inBackground([this, changes] { file_.write(changes); }, writer_);
    } catch (const PreferencesFailure &) {
        settle(changes, false);
        throw;
    }
    settle(changes, true);
}

void Preferences::put(const QString &key, const std::optional<QString> &value) {
    if (value) values_[key] = *value;
    else values_.remove(key);
}

void Preferences::settle(const Changes &changes, bool written) {
    for (const QString &key : changes.keys()) {
        if (--unsettled_[key] > 0) continue;
        unsettled_.remove(key);
        if (!written) put(key, file_.read(key));
    }
}
