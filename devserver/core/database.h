#pragma once
#include "devserver/core/message.h"
#include <chrono>

struct sqlite3;

namespace dev {

/// An SQLite file. Statements take their values by name (":id") from a JSON object, where a missing one is null.
/// In a result a column named "shared?" becomes the truth value "shared", and "tags[]" the list or object that its text holds.
class Database {
public:
    explicit Database(const std::string &file);
    ~Database();
    Database(const Database &) = delete;

    std::vector<Json> rows(std::string_view sql, const Json &values = Json::object());
    void script(const std::string &statements);

    /// The server's time, which tests may move on. In SQL `now(seconds)` gives the time that many seconds from now.
    std::string now(std::chrono::seconds later = {}) const;
    void forward(std::chrono::seconds time) { ahead_ += time; }

private:
    [[noreturn]] void fail(std::string_view sql) const;

    sqlite3 *db_ = nullptr;
    std::chrono::seconds ahead_{};
};

}
