#include "devserver/core/backend.h"
#include "devserver/core/content.h"
#include "devserver/core/edict.h"
#include <QByteArray>

namespace dev {

/// Initial content of all databases. Created once, since tests start many servers.
static Database &content() {
    static const auto content = [] {
        auto made = std::make_unique<Database>(":memory:");
        attachDictionary(*made);
        made->script(builtIn("schema.sql"));
        addContent(*made);
        return made;
    }();
    return *content;
}

/// Moves the data of another version into today's tables. New columns get their defaults.
static void upgrade(Database &data, const std::string &file) {
    Database next(":memory:");
    next.copy(content());
    next.script("pragma foreign_keys = off");
    next.rows("attach :file as old", {{"file", file}});
    for (const Json &table : next.rows(R"(
             select name, (select group_concat(name) from pragma_table_info(t.name, 'main')
                           join pragma_table_info(t.name, 'old') using (name)) as columns
             from main.sqlite_schema t join old.sqlite_schema using (type, name) where type = 'table' and name not like 'sqlite%')")) {
        const std::string name = table["name"], columns = table["columns"];
        next.script("delete from main." + name + "; insert into main." + name + " (" + columns +
            ") select " + columns + " from old." + name + " order by rowid");
    }
    next.script("detach old");
    data.copy(next);
}

/// Initializes a new file, or upgrades that of another version.
static void prepare(Database &data, const std::string &name) {
    const int shape = qChecksum(builtIn("schema.sql"));
    const int found = data.rows("pragma user_version")[0]["user_version"];
    if (found == shape) return;
    if (found) upgrade(data, name);
    else data.copy(content());
    data.script("pragma user_version = " + std::to_string(shape));
}

Backend::Backend(Options given) : options(std::move(given)), data(options.data) {
    attachDictionary(data);
    prepare(data, options.data);
}

void Backend::send(const Mail &mail) {
    mails.push_back(mail);
    options.report("Mail to " + mail.to + ": " + mail.subject + "\n    " + mail.link);
}

}  // namespace dev
