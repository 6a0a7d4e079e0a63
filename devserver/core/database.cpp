/*
 * Wraps an SQLite connection so that parameters and rows are JSON values, and adds C++ functions
 * that statements can call. rows() takes a statement from the cache or prepares it, binds values
 * by name, reads all rows and puts the statement back. Errors while a statement runs that point to
 * bad values become an HttpError with status 400, other failures a std::runtime_error.
 * atomically() groups such calls into one transaction.
 */
#include "devserver/core/database.h"
#include "app/core/japanese.h"
#include <QDateTime>
#include <QUuid>
#include <sqlite3.h>

namespace dev {

static void bind(sqlite3_stmt *statement, int place, const Json &value) {
    const auto text = [&](const std::string &text) {
        // SQLite must copy the text, since that of dump() below is gone before the statement runs.
        sqlite3_bind_text(statement, place, text.data(), int(text.size()), SQLITE_TRANSIENT);
    };
    switch (value.type()) {
    // Parameters without a binding are null already, as rows() clears them after use.
    case Json::value_t::null: break;
    case Json::value_t::boolean: sqlite3_bind_int(statement, place, value.get<bool>()); break;
    case Json::value_t::number_integer:
    case Json::value_t::number_unsigned:
        sqlite3_bind_int64(statement, place, value.get<int64_t>());
        break;
    case Json::value_t::number_float:
        sqlite3_bind_double(statement, place, value.get<double>());
        break;
    case Json::value_t::string: text(value.get_ref<const std::string &>()); break;
    case Json::value_t::binary:
        sqlite3_bind_blob(statement, place, value.get_binary().data(),
            int(value.get_binary().size()), SQLITE_TRANSIENT);
        break;
    // Arrays and objects are stored as JSON text, which a column name ending in "[]" turns back
    // into a value.
    default: text(value.dump());
    }
}

static Json column(sqlite3_stmt *statement, int place) {
    const auto size = size_t(sqlite3_column_bytes(statement, place));
    switch (sqlite3_column_type(statement, place)) {
    case SQLITE_NULL: return nullptr;
    case SQLITE_INTEGER: return sqlite3_column_int64(statement, place);
    case SQLITE_FLOAT: return sqlite3_column_double(statement, place);
    case SQLITE_BLOB: {
        const auto *bytes = static_cast<const uint8_t *>(sqlite3_column_blob(statement, place));
        return Json::binary({bytes, bytes + size});
    }
    default:
        return std::string(
            reinterpret_cast<const char *>(sqlite3_column_text(statement, place)), size);
    }
}

// The end of a column name selects a conversion and is removed: 1 in "shared?" becomes true in
// "shared", and the text '["a"]' in "tags[]" becomes a list in "tags". Null stays null in both
// cases.
static void put(Json &row, std::string name, Json value) {
    if (name.ends_with("?")) {
        name.pop_back();
        if (!value.is_null()) value = value != 0;
    } else if (name.ends_with("[]")) {
        name.resize(name.size() - 2);
        if (value.is_string()) value = Json::parse(value.get<std::string>());
    }
    row[name] = std::move(value);
}

using Arguments = std::vector<std::string>;

/// Lets SQLite call a function. No exception may pass through SQLite itself.
template <std::string (*function)(Database &, const Arguments &)>
static void call(sqlite3_context *context, int count, sqlite3_value **values) try {
    Arguments arguments;
    for (int i = 0; i < count; ++i)
        if (const auto *text = sqlite3_value_text(values[i]))
            arguments.emplace_back(reinterpret_cast<const char *>(text));
        else return;  // null, like the functions of SQLite
    const auto text = function(*static_cast<Database *>(sqlite3_user_data(context)), arguments);
    sqlite3_result_text(context, text.data(), int(text.size()), SQLITE_TRANSIENT);
} catch (const HttpError &refusal) {
    // Makes the running statement fail with SQLITE_ERROR, so rows() throws a new HttpError with
    // this text. The original status is lost and becomes 400.
    sqlite3_result_error(context, refusal.detail.c_str(), -1);
} catch (const std::exception &failure) { sqlite3_result_error(context, failure.what(), -1); }

// Takes an optional offset in seconds, so now(-86400) is this time yesterday.
static std::string now(Database &data, const Arguments &later) {
    return data.now(std::chrono::seconds(later.empty() ? 0 : std::stoll(later[0])));
}

static std::string newId(Database &, const Arguments &) {
    return QUuid::createUuid().toString(QUuid::WithoutBraces).toStdString();
}

// A version 5 UUID is a hash of its input, so the same term and reading give the same ID on every
// call. The colon keeps "ab" with "c" apart from "a" with "bc".
static std::string idOf(Database &, const Arguments &texts) {
    const auto text = QByteArray::fromStdString(texts.at(0) + ":" + texts.at(1));
    return QUuid::createUuidV5({}, text).toString(QUuid::WithoutBraces).toStdString();
}

// Prefers the given entry if its reading fits and the term is its own or just the reading. Next
// comes the entry whose ID is computed from term and reading, and without either, that computed ID
// itself. In the order, `id <> :entry` is 0 for the given entry, which puts it first.
static std::string termIdOf(Database &data, const Arguments &texts) {
    const auto known = data.rows(R"(
        select lexeme from dictionary.entries
        where (id = :entry and searchKey(reading) = searchKey(:reading) and (term = :term or searchKey(:term) = searchKey(:reading)))
           or id = idOf(:term, :reading) order by id <> :entry limit 1)",
        {{"entry", texts.at(0)}, {"term", texts.at(1)}, {"reading", texts.at(2)}});
    return known.empty() ? idOf(data, {texts[1], texts[2]}) : known[0]["lexeme"].get<std::string>();
}

// Keeps the characters for which needsReading() holds, in their order and with repetitions.
static std::string kanjiIn(Database &, const Arguments &texts) {
    return QString::fromStdString(texts.at(0)).removeIf(std::not_fn(needsReading)).toStdString();
}

static std::string searchKey(Database &, const Arguments &texts) {
    // Without the leading colons, the name would refer to this wrapper instead of the global
    // function.
    return ::searchKey(QString::fromStdString(texts.at(0))).toStdString();
}

static std::string soundKey(Database &, const Arguments &texts) {
    return ::soundKey(kataToHira(QString::fromStdString(texts.at(0)))).toStdString();
}

static std::string orderKey(Database &, const Arguments &texts) {
    return ::orderKey(QString::fromStdString(texts.at(0))).toStdString();
}

// SQLite keeps `this` for the callbacks, so the object must stay at its address while the
// connection is open. Deterministic functions may be evaluated once for equal arguments; now() and
// newId() must not be marked so, since their results differ between calls. The -1 lets now() take
// any number of arguments.
void Database::addFunctions() {
    sqlite3_create_function(db_, "now", -1, SQLITE_UTF8, this, call<dev::now>, nullptr, nullptr);
    sqlite3_create_function(db_, "newId", 0, SQLITE_UTF8, this, call<newId>, nullptr, nullptr);
    sqlite3_create_function(
        db_, "idOf", 2, SQLITE_UTF8 | SQLITE_DETERMINISTIC, this, call<idOf>, nullptr, nullptr);
    sqlite3_create_function(db_, "termIdOf", 3, SQLITE_UTF8 | SQLITE_DETERMINISTIC, this,
        call<termIdOf>, nullptr, nullptr);
    sqlite3_create_function(db_, "kanjiIn", 1, SQLITE_UTF8 | SQLITE_DETERMINISTIC, this,
        call<kanjiIn>, nullptr, nullptr);
    sqlite3_create_function(db_, "searchKey", 1, SQLITE_UTF8 | SQLITE_DETERMINISTIC, this,
        call<dev::searchKey>, nullptr, nullptr);
    sqlite3_create_function(db_, "soundKey", 1, SQLITE_UTF8 | SQLITE_DETERMINISTIC, this,
        call<dev::soundKey>, nullptr, nullptr);
    sqlite3_create_function(db_, "orderKey", 1, SQLITE_UTF8 | SQLITE_DETERMINISTIC, this,
        call<dev::orderKey>, nullptr, nullptr);
}

Database::Database(const std::string &file) {
    if (sqlite3_open(file.c_str(), &db_) != SQLITE_OK) {
        // SQLite usually provides a handle even if opening fails. The message must be read before
        // closing it, and the destructor doesn't run after an exception here.
        const auto reason = file + ": " + sqlite3_errmsg(db_);
        sqlite3_close(db_);
        throw std::runtime_error(reason);
    }
    // with a write-ahead log, only `full` keeps the last changes after a power cut
    script(
        "pragma foreign_keys = on; pragma journal_mode = wal; pragma synchronous = full; pragma "
        "temp_store = memory; pragma cache_size = -100000;");
    addFunctions();
}

Database::~Database() {
    // SQLite refuses to close a connection that still has prepared statements.
    statements_.clear();
    sqlite3_close(db_);
}

// Takes the statement out of the cache while it is in use. A nested call with the same text,
// perhaps from a function that SQLite calls, then prepares its own instead of disturbing the
// running one. Only the first statement in `sql` is compiled, so longer texts belong in script().
Database::Statement Database::prepared(std::string_view sql) {
    if (const auto known = statements_.find(sql); known != statements_.end())
        return std::move(statements_.extract(known).mapped());
    sqlite3_stmt *statement = nullptr;
    if (sqlite3_prepare_v2(db_, sql.data(), int(sql.size()), &statement, nullptr) != SQLITE_OK)
        fail(sql);
    return {statement, sqlite3_finalize};
}

std::vector<Json> Database::rows(std::string_view sql, const Json &values) {
    Statement owner = prepared(sql);
    sqlite3_stmt *statement = owner.get();
    // Places count from 1, and the + 1 skips the colon, so ":me" finds "me". Parameters without a
    // value stay null, and values without a parameter are ignored. A plain "?" can't be used,
    // since it has no name.
    for (int place = sqlite3_bind_parameter_count(statement); place; --place)
        if (const auto value = values.find(sqlite3_bind_parameter_name(statement, place) + 1);
            value != values.end())
            bind(statement, place, *value);

    std::vector<Json> rows;
    int state;
    while ((state = sqlite3_step(statement)) == SQLITE_ROW) {
        auto &row = rows.emplace_back(Json::object());
        const int columns = sqlite3_column_count(statement);
        row.get_ref<Json::object_t &>().reserve(size_t(columns));  // growing would copy the values
        for (int i = 0; i < columns; ++i)
            put(row, sqlite3_column_name(statement, i), column(statement, i));
    }
    // invalid values, with a correct statement
    const bool refused =
        state == SQLITE_MISMATCH || state == SQLITE_CONSTRAINT || state == SQLITE_ERROR;
    // Leaving by an exception finalizes the statement instead of returning it to the cache.
    if (refused) throw HttpError{400, "INVALID_INPUT", sqlite3_errmsg(db_)};
    if (state != SQLITE_DONE) fail(sql);
    sqlite3_reset(statement);
    // Otherwise a later call that omits a value would silently use the one from this call.
    sqlite3_clear_bindings(statement);
    statements_.insert_or_assign(std::string(sql), std::move(owner));
    return rows;
}

// Runs several statements without values and discards their rows. If one fails, the earlier ones
// keep their effect unless a transaction is open.
void Database::script(const std::string &statements) {
    if (sqlite3_exec(db_, statements.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
        fail(statements);
}

void Database::atomically(const std::function<void()> &work) {
    // SQLite has no nested "begin", so `work` must not call atomically() itself.
    script("begin");
    try {
        work();
        script("commit");
    } catch (...) {
        // after some errors, such as a full disk, SQLite has already rolled back
        if (!sqlite3_get_autocommit(db_)) script("rollback");
        throw;
    }
}

// Replaces the entire main database, including its user_version, with that of `other`. The -1
// copies all pages in one step.
void Database::copy(Database &other) {
    auto *work = sqlite3_backup_init(db_, "main", other.db_, "main");
    sqlite3_backup_step(work, -1);
    if (sqlite3_backup_finish(work) != SQLITE_OK) fail("copy");
}

// All times are UTC texts in the same format, so comparing them in SQL, as in "accessUntil >
// now()", orders them by time. `ahead_` shifts the clock for every caller.
std::string Database::now(std::chrono::seconds later) const {
    return QDateTime::currentDateTimeUtc()
        .addSecs((ahead_ + later).count())
        .toString(Qt::ISODateWithMs)
        .toStdString();
}

// Must directly follow the failed call, as the message is that of the connection's latest one.
void Database::fail(std::string_view sql) const {
    throw std::runtime_error(std::string(sqlite3_errmsg(db_)) + " in: " + std::string(sql));
}

}  // namespace dev
