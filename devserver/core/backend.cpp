#include "devserver/core/backend.h"
#include "devserver/core/content.h"
#include "devserver/core/edict.h"
#include "devserver/core/upgrade.h"
#include <QByteArray>
#include <filesystem>

namespace dev {

const std::string copiedFields =
    "dictionaryEntryId, term, reading, meaning, meaningKo, partOfSpeech, jlptLevel, priority, "
    "semanticCategory";

/// Identifies the version of the tables, and which spellings the dictionary takes for one word. A
/// file gets it together with its content, since one without it counts as new.
static int schemaVersion(Database &data) {
    return qChecksum(
        builtIn("schema.sql") + Json(data.rows("pragma dictionary.user_version")).dump());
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
    const int found = data.rows("pragma user_version")[0]["user_version"];
    if (found == schemaVersion(data)) return;
    if (!found) return data.copy(content());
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
