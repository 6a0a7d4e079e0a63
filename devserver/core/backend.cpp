#include "devserver/core/backend.h"
#include "devserver/core/content.h"
#include <QByteArray>

namespace dev {

/// Makes the tables and fills them. A file whose tables are of another shape is refused: it may hold somebody's work.
static void prepare(Database &data, const std::string &name) {
    const auto schema = builtIn("schema.sql");
    const int shape = qChecksum(schema);
    const int found = data.rows("pragma user_version")[0]["user_version"];
    if (found == shape) return;
    if (found) throw std::runtime_error(name + " was made by another version of this server. Delete it, or name another file.");
    data.atomically([&] {
        data.script(schema);
        addContent(data);
        data.script("pragma user_version = " + std::to_string(shape));
    });
}

Backend::Backend(Options given) : options(std::move(given)), data(options.data) {
    prepare(data, options.data);
}

void Backend::send(const Mail &mail) {
    mails.push_back(mail);
    options.report("Mail to " + mail.to + ": " + mail.subject + "\n    " + mail.link);
}

}
