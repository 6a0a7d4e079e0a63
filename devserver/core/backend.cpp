#include "devserver/core/backend.h"
#include "devserver/core/content.h"
#include "devserver/core/edict.h"
#include "devserver/core/upgrade.h"
#include <QCryptographicHash>
#include <QtEndian>
#include <filesystem>

namespace dev {

const std::string copiedFields =
    "dictionaryEntryId, term, reading, meaning, meaningKo, partOfSpeech, jlptLevel, priority, "
    "semanticCategory";

/// Identifies the version of the tables, and which spellings the dictionary takes for one word.
/// Never 0, since earlier versions take such a file for a new one.
static int schemaVersion(Database &data) {
    const std::string version =
        builtIn("schema.sql") + Json(data.rows("pragma dictionary.user_version")).dump();
    const QByteArray hash =
        QCryptographicHash::hash(QByteArray::fromStdString(version), QCryptographicHash::Sha256);
    return int(qFromBigEndian<quint32>(hash.data()) >> 1 | 1);
}

/// Initial content of all databases. Created once, since tests start many servers.
static Database &content() {
    static const auto content = [] {
        auto made = std::make_unique<Database>(":memory:");
        attachDictionary(*made);
        made->script(builtIn("schema.sql"));
        made->script("pragma user_version = " + std::to_string(schemaVersion(*made)));
        addContent(*made);
        return made;
    }();
    return *content;
}

/// Initializes a new file, or upgrades that of another version. That is kept beside it, since this
/// version may lack some of its columns.
static void prepare(Database &data, const std::string &name) {
    if (data.rows("select 1 from main.sqlite_schema limit 1").empty()) return data.copy(content());
    if (data.rows("pragma main.user_version")[0]["user_version"] == schemaVersion(data)) return;
    const std::string former = name + ".before-upgrade";
    std::filesystem::remove(former);
    data.rows("vacuum into :former", {{"former", former}});
    upgrade(data, name, content());
}

Backend::Backend(Options given) : options(std::move(given)), data(options.data) {
    attachDictionary(data);
    prepare(data, options.data);
}

void Backend::send(const Mail &mail) {
    if (options.remembers) mails.push_back(mail);
    options.report("Mail to " + mail.to + ": " + mail.subject + "\n    " + mail.link);
}

}  // namespace dev
