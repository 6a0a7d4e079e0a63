#include "archive_receipts.h"

QString ArchiveReceipts::nameOf(const char *kind, const QString &subject) const {
    return prefix_ + kind + ':' + subject.toUtf8().toBase64(QByteArray::Base64UrlEncoding);
}

Json ArchiveReceipts::read(const char *kind, const QString &subject) const {
    try {
        return parseJson(preferences_.text(nameOf(kind, subject)).value_or("null"));
    } catch (const JsonError &) { return {}; }
}

std::optional<SeenInArchive> ArchiveReceipts::seen(const QString &key) const {
    if (const auto known = seen_.constFind(key); known != seen_.cend()) return *known;
    std::optional<SeenInArchive> seen;
    try {
        seen = decode<std::optional<SeenInArchive>>(read("seen", key));
    } catch (const JsonError &) {}
    return seen_[key] = seen;
}

Task<bool> ArchiveReceipts::saveSeen(const QHash<QString, SeenInArchive> &seen) {
    Preferences::Changes changes;
    for (const auto &[key, each] : seen.asKeyValueRange()) {
        seen_[key] = each;
        changes[nameOf("seen", key)] = jsonText(encode(each));
    }
    return preferences_.change(changes);
}

void ArchiveReceipts::forgetSeen(const QString &key) {
    seen_.remove(key);
    preferences_.remove(nameOf("seen", key)).detach();
}

Task<bool> ArchiveReceipts::savePending(const QString &key, const Json &upload) {
    return preferences_.setText(nameOf("pending", key), jsonText(upload));
}

Task<bool> ArchiveReceipts::saveUploaded(const QString &key, const SeenInArchive &seen) {
    seen_[key] = seen;
    return preferences_.change(
        {{nameOf("pending", key), std::nullopt}, {nameOf("seen", key), jsonText(encode(seen))}});
}

Task<bool> ArchiveReceipts::saveDeletion(const Json &begun) {
    return preferences_.setText(nameOf("delete"), jsonText(begun));
}

Task<bool> ArchiveReceipts::saveGeneration(const std::optional<QString> &generation) {
    return preferences_.change({{nameOf("generation"), generation}});
}

Task<bool> ArchiveReceipts::saveMerged(const QString &revision) {
    return preferences_.setText(nameOf("merged"), revision);
}

Task<bool> ArchiveReceipts::clear() {
    seen_.clear();
    return preferences_.purge(prefix_);
}
