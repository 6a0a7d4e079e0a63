#pragma once
#include "devserver/core/message.h"
#include <chrono>
#include <exception>

struct sqlite3;

namespace dev {

/// An SQLite file. Statements take their values by name (":id") from a JSON object, where a missing
/// one is null. `now(seconds)` is the time that many seconds from now, `newId()` a new identifier,
/// `idOf(a, b)` always the same one for these texts. In a result a column named "shared?" becomes
/// the truth value "shared", and "tags[]" the list or object that its text holds.
class Database {
public:
    explicit Database(const std::string &file);
    ~Database();
    Database(const Database &) = delete;

    std::vector<Json> rows(std::string_view sql, const Json &values = Json::object());
    void script(const std::string &statements);
    /// Takes the place of all that is here.
    void copy(Database &other);

    /// Keeps all that `work` changes, or nothing of it when it throws.
    template <class Work> auto atomically(Work work) {
        struct Ending {
            Database &data;
            const int failures = std::uncaught_exceptions();
            ~Ending() {
                data.script(std::uncaught_exceptions() > failures ? "rollback" : "commit");
            }
        };
        script("begin");
        const Ending ending{*this};
        return work();
    }

    /// The server's time, which tests may move on.
    std::string now(std::chrono::seconds later = {}) const;
    void forward(std::chrono::seconds time) { ahead_ += time; }

private:
    void addFunctions();
    [[noreturn]] void fail(std::string_view sql) const;

    sqlite3 *db_ = nullptr;
    std::chrono::seconds ahead_{};
};

}  // namespace dev
