#pragma once
#include "devserver/core/message.h"
#include <chrono>
#include <functional>
#include <map>
#include <memory>

struct sqlite3;
struct sqlite3_stmt;

namespace dev {

/// An SQLite database. Statements have named parameters (":id"), whose values come from a JSON
/// object; missing ones are null. `now(seconds)` is the time in that many seconds, `newId()` a
/// random ID, `idOf(a, b)` a deterministic ID for these texts, `termIdOf(dictionaryEntryId, term,
/// reading)` the same for all spellings of a word, `kanjiIn(text)` the text without its kana, and
/// `searchKey(text)` and `soundKey(text)` the text as searches compare it. Result columns named
/// "shared?" become the boolean "shared", and "tags[]" is parsed as JSON.
class Database {
public:
    explicit Database(const std::string &file);
    ~Database();
    Database(const Database &) = delete;

    std::vector<Json> rows(std::string_view sql, const Json &values = Json::object());
    void script(const std::string &statements);
    /// Replaces the content by that of another database.
    void copy(Database &other);

    /// Runs `work` in a transaction, which is rolled back if it throws.
    void atomically(const std::function<void()> &work);

    /// The server's time, which tests can advance.
    std::string now(std::chrono::seconds later = {}) const;
    void forward(std::chrono::seconds time) { ahead_ += time; }

private:
    using Statement = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt *)>;
    void addFunctions();
    Statement prepared(std::string_view sql);
    [[noreturn]] void fail(std::string_view sql) const;

    sqlite3 *db_ = nullptr;
    // unused at the moment; preparing one takes longer than most of them
    std::map<std::string, Statement, std::less<>> statements_;
    std::chrono::seconds ahead_{};
};

}  // namespace dev
