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

/// Initializes a new file. Rejects files with another schema, since they may contain somebody's
/// data.
static void prepare(Database &data, const std::string &name) {
    const int shape = qChecksum(builtIn("schema.sql"));
    const int found = data.rows("pragma user_version")[0]["user_version"];
    if (found == shape) return;
    if (found)
        throw std::runtime_error(
            name + " was made by another version of this server. Delete it, or name another file.");
    data.copy(content());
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
