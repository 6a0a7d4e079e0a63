#include "devserver/core/backend.h"
#include <QFile>

namespace dev {

/// Makes the tables. A file whose tables are of another shape is refused: it may hold somebody's work.
static void makeTables(Database &data, const std::string &name) {
    QFile file(":/devserver/schema.sql");
    if (!file.open(QFile::ReadOnly)) throw std::runtime_error("The schema is missing.");
    const auto schema = file.readAll();
    const int shape = qChecksum(schema);
    const int found = data.rows("pragma user_version")[0]["user_version"];
    if (found == shape) return;
    if (found) throw std::runtime_error(name + " was made by another version of this server. Delete it, or name another file.");
    data.script(schema.toStdString() + "pragma user_version = " + std::to_string(shape));
}

Backend::Backend(Options given) : options(std::move(given)), data(options.data) {
    makeTables(data, options.data);
}

void Backend::send(const Mail &mail) {
    mails.push_back(mail);
    options.report("Mail to " + mail.to + ": " + mail.subject + "\n    " + mail.link);
}

}
