#include "chat_pages.h"
#include "core/json/codec.h"
#include "domain/text/letters.h"
#include <QUuid>

namespace {

constexpr int pieceLength = 8192;  // in characters
constexpr qsizetype largestPage = 65536, mostEntries = 50;

QString written(const Json &json) { return QString::fromUtf8(jsonText(json)); }

std::optional<std::string> latestUserTime(const Json &messages) {
    std::optional<std::string> latest;
    for (const Json &message : messages)
        if (message.value("role", "") == "user")
            latest = std::max(latest, std::optional(message.value("createdAt", "")));
    return latest;
}

Json entryOf(const ChatRecord &record) {
    return {{"metadata", record.about}, {"body", encode(record.body)}, {"pages", record.pages},
        {"count", record.count},
        {"latestUserAt", record.latestUserAt ? Json(*record.latestUserAt) : Json()}};
}

ChatRecord recordOf(const Json &entry) {
    Entries entries(entry);
    ChatRecord record{.about = entries["metadata"],
        .body = decodeText(entries["body"]),
        .pages = decode<int>(entries["pages"]),
        .count = decode<int>(entries["count"])};
    if (const Json &latest = entries["latestUserAt"]; latest.is_string())
        record.latestUserAt = latest.get<std::string>();
    return record;
}

}  // namespace

QString ChatRecord::key() const { return QString::fromStdString(about.value("sessionKey", "")); }

ChatPages::ChatPages(Preferences &preferences, const QString &userId)
    : preferences_(preferences),
      prefix_("ai_chat_pages_v4:" + userId + ':'),
      earlier_("ai_chat_local_v3:" + userId) {
    try {
        read();
    } catch (const std::exception &failure) {
        qWarning("Some conversations can't be read: %s", failure.what());
    }
}

void ChatPages::read() {
    const auto head = preferences_.text(prefix_ + "head");
    if (!head) {
        if (const auto earlier = preferences_.text(earlier_)) takeOver(*earlier);
        return;
    }
    const Json index = parseJson(head->toUtf8());
    for (int page = 0; page < index.at("pages"); ++page)
        indexKeys_ += prefix_ + "index:" + decodeText(index.at("id")) + ':' + QString::number(page);
    for (const QString &key : indexKeys_)
        for (const Json &entry : parseJson(preferences_.text(key).value_or("[]").toUtf8()))
            records_ += recordOf(entry);
}

/// Earlier versions kept all conversations in one text.
void ChatPages::takeOver(const QString &earlier) {
    QList<ChatRecord> records;
    const Json all = parseJson(earlier.toUtf8());
    for (Json session : all.at("sessions")) {
        const Json messages = session.at("messages");
        session.erase("messages");
        records += {.about = session, .messages = messages};
    }
    replace(records).start();
}

QStringList ChatPages::pieces(const ChatRecord &record) const {
    QStringList pieces;
    for (int number = 0; number < record.pages; ++number) {
        const auto text = preferences_.text(piece(record.body, number));
        if (!text) throw PreferencesFailure("Conversation page missing");
        pieces += *text;
    }
    return pieces;
}

Json ChatPages::messages(const ChatRecord &record) const {
    return parseJson(pieces(record).join("").toUtf8());
}

Task<bool> ChatPages::replace(QList<ChatRecord> next) {
    Preferences::Changes changes;
    QSet<QString> kept;
    for (ChatRecord &record : next) {
        if (record.messages) write(record, changes);
        kept += record.body;
    }
    for (const ChatRecord &record : std::as_const(records_))
        for (int number = 0; number < record.pages && !kept.contains(record.body); ++number)
            changes[piece(record.body, number)] = std::nullopt;
    records_ = std::move(next);
    changes.insert(index());
    return preferences_.change(changes);
}

/// Messages that are on the disk already stay there.
void ChatPages::write(ChatRecord &record, Preferences::Changes &changes) const {
    const Json messages = *std::exchange(record.messages, std::nullopt);
    const QStringList next = piecesOf(written(messages), pieceLength);
    try {
        if (record.pages == next.size() && pieces(record) == next) return;
    } catch (const PreferencesFailure &) {
        // What is lost is no reason to lose the new ones too.
    }
    record.body = QUuid::createUuid().toString(QUuid::WithoutBraces);
    record.pages = int(next.size());
    record.count = int(messages.size());
    record.latestUserAt = latestUserTime(messages);
    for (int number = 0; number < record.pages; ++number)
        changes[piece(record.body, number)] = next[number];
}

/// The whole index anew, under names of its own.
Preferences::Changes ChatPages::index() {
    Preferences::Changes changes;
    for (const QString &key : std::exchange(indexKeys_, {})) changes[key] = std::nullopt;
    const QString id = QUuid::createUuid().toString(QUuid::WithoutBraces);
    QByteArray page;
    qsizetype entries = 0;
    const auto close = [&] {
        if (entries)
            changes[indexKeys_.emplaceBack(prefix_ + "index:" + id + ':' +
                QString::number(indexKeys_.size()))] = QString::fromUtf8('[' + page + ']');
        page.clear();
        entries = 0;
    };
    for (const ChatRecord &record : std::as_const(records_)) {
        const QByteArray entry = jsonText(entryOf(record));
        if (entries == mostEntries || page.size() + entry.size() + 4 > largestPage) close();
        if (entries++) page += ',';
        page += entry;
    }
    close();
    changes[prefix_ + "head"] = written({{"id", encode(id)}, {"pages", int(indexKeys_.size())}});
    return changes;
}

Task<bool> ChatPages::clear() {
    records_.clear();
    indexKeys_.clear();
    preferences_.remove(earlier_).start();
    return preferences_.erase(prefix_);
}
