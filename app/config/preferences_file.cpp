#include "preferences_file.h"
#include "native/disk.h"
#include "salvaged_rows.h"
#include <QDateTime>
#include <QDir>
#include <QUrl>
#include <sqlite3.h>

namespace {

constexpr auto readWrite = QFile::ReadOwner | QFile::WriteOwner;

void check(sqlite3 *database, int code) {
    if (code == SQLITE_OK || code == SQLITE_ROW || code == SQLITE_DONE) return;
    if (code == SQLITE_NOTADB || code == SQLITE_CORRUPT || code == SQLITE_ERROR)
        throw PreferencesDamaged(sqlite3_errmsg(database));
    throw PreferencesFailure(sqlite3_errmsg(database));
}

class Statement {
public:
    Statement(sqlite3 *database, const char *sql)
        : database_(database), statement_(nullptr, sqlite3_finalize) {
        sqlite3_stmt *made = nullptr;
        check(database, sqlite3_prepare_v2(database, sql, -1, &made, nullptr));
        statement_.reset(made);
    }
    void bind(int place, const QString &text) {
        const QByteArray utf8 = text.toUtf8();
        check(database_,
            sqlite3_bind_text64(statement_.get(), place, utf8.constData(), utf8.size(),
                SQLITE_TRANSIENT, SQLITE_UTF8));
    }
    bool next() {
        const int code = sqlite3_step(statement_.get());
        check(database_, code);
        return code == SQLITE_ROW;
    }
    std::optional<QString> text(int column) const {
        if (sqlite3_column_type(statement_.get(), column) == SQLITE_NULL) return std::nullopt;
        const auto *utf8 = static_cast<const char *>(sqlite3_column_blob(statement_.get(), column));
        return QString::fromUtf8(
            QByteArrayView(utf8, sqlite3_column_bytes(statement_.get(), column)));
    }

private:
    sqlite3 *database_;
    std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt *)> statement_;
};

void run(sqlite3 *database, const char *sql) {
    check(database, sqlite3_exec(database, sql, nullptr, nullptr, nullptr));
}

PreferencesFile::Contents contentsOf(sqlite3 *database, const QByteArray &value) {
    PreferencesFile::Contents contents;
    Statement all(database, "SELECT key, " + value + " FROM preferences ORDER BY key");
    while (all.next()) {
        const auto key = all.text(0);
        if (!key) throw PreferencesDamaged("a key is missing");
        contents.insert(contents.cend(), *key, all.text(1));
    }
    return contents;
}

}  // namespace

PreferencesFile::PreferencesFile(const QString &folder)
    : path_(folder + "/preferences.db"),
      reader_(nullptr, sqlite3_close),
      writer_(nullptr, sqlite3_close) {}

PreferencesFile::Contents PreferencesFile::load() {
    try {
        return loadOrCreate();
    } catch (const PreferencesFailure &) { return loadReadOnly(); }
}

PreferencesFile::Contents PreferencesFile::loadOrCreate() {
    try {
        if (const QFileInfo file(path_); file.exists() && !file.size())
            throw PreferencesDamaged("the file is empty");
        return open();
    } catch (const PreferencesDamaged &) {
        rescue();
        return open();
    }
}

/// Includes the changes that are only in the write-ahead log yet.
PreferencesFile::Changes PreferencesFile::salvage() const {
    try {
        run(connect(sqliteForThisProgram).get(), "PRAGMA wal_checkpoint");
    } catch (const PreferencesFailure &) {
        // the rest may be readable
    }
    return salvagedRows(path_);
}

/// Replaces a damaged file by a new one with the salvaged rows. The damaged file is only moved away
/// once the new one is complete.
void PreferencesFile::rescue() {
    qWarning("The preferences are damaged; copying the readable values to a new file");
    const QString shelter = path_ + ".rescued";
    QDir(shelter).removeRecursively();  // left by an interrupted rescue
    {
        PreferencesFile next(shelter);
        next.writer_ = next.openToWrite();
        next.commit(salvage());
    }
    rescued_ = true;
    const std::scoped_lock lock(reading_);
    moveAside();
    QFile::rename(shelter + "/preferences.db", path_);
    QDir().rmdir(shelter);
    writer_ = openToWrite();
    reader_ = connect(sqliteForThisProgram);
}

/// Includes the write-ahead log if there is one, since another program may be writing it. Without
/// one, only `immutable` keeps SQLite from creating it.
PreferencesFile::Contents PreferencesFile::loadReadOnly() const {
    try {
        const bool hasLog = QFile::exists(path_ + "-wal");
        const Database file = connect(hasLog ? sqliteWithoutLocks : "immutable=1");
        sqlite3_db_config(file.get(), SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
        run(file.get(), "PRAGMA locking_mode = EXCLUSIVE");
        return contentsOf(file.get(), "value");
    } catch (const PreferencesFailure &) { return {}; }
}

PreferencesFile::Contents PreferencesFile::open() {
    writer_ = openToWrite();
    reader_ = connect(sqliteForThisProgram);
    // Only reads the first page of each value: SQLite stores the rest of a long blob on overflow
    // pages.
    return contentsOf(reader_.get(), "CASE WHEN length(value) <= 1000 THEN value END");
}

PreferencesFile::Database PreferencesFile::openToWrite() const {
    const QString folder = QFileInfo(path_).path();
    QDir().mkpath(folder);
    QFile::setPermissions(folder, readWrite | QFile::ExeOwner);
    if (QFile file(path_); !file.exists()) file.open(QFile::WriteOnly, readWrite);
    QFile::setPermissions(path_, readWrite);
    Database database = connect(sqliteForThisProgram);
    run(database.get(),
        "PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA secure_delete = ON;"
        "CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY, value BLOB NOT NULL) "
        "WITHOUT ROWID");
    return database;
}

PreferencesFile::Database PreferencesFile::connect(const char *how) const {
    sqlite3 *made = nullptr;
    const QByteArray address = QUrl::fromLocalFile(path_).toEncoded() + '?' + how;
    const int code = sqlite3_open_v2(
        address.constData(), &made, SQLITE_OPEN_READWRITE | SQLITE_OPEN_URI, nullptr);
    Database database(made, sqlite3_close);
    check(made, code);
    sqlite3_busy_timeout(made, 5000);
    return database;
}

void PreferencesFile::moveAside() {
    reader_.reset();
    writer_.reset();
    const QString kept =
        path_ + ".unreadable-" + QDateTime::currentDateTimeUtc().toString("yyyyMMdd-HHmmsszzz");
    if (!QFile::rename(path_, kept))
        throw PreferencesFailure("The unreadable preferences can't be moved aside");
    for (const char *companion : {"-wal", "-shm"})
        QFile::rename(path_ + companion, kept + companion);
}

/// The index search passes other rows, and fails if one of them is damaged. Then `+key` forces a
/// table scan.
std::optional<QString> PreferencesFile::read(const QString &key) const {
    const std::scoped_lock lock(reading_);
    const auto found = [&](const char *sql) {
        Statement one(reader_.get(), sql);
        one.bind(1, key);
        return one.next() ? one.text(0) : std::nullopt;
    };
    try {
        return found("SELECT value FROM preferences WHERE key = ?");
    } catch (const PreferencesDamaged &) {
        return found("SELECT value FROM preferences WHERE +key = ?");
    }
}

/// A deleted file can be read until it is closed.
static PreferencesFile::Changes contentsOfDeleted(sqlite3 *database) {
    try {
        return contentsOf(database, "value");
    } catch (const PreferencesFailure &) { return {}; }
}

QString PreferencesFile::write(const Changes &changes) {
    if (writer_ && !QFile::exists(path_)) {
        // like changes that have failed, everything goes to the new file
        Changes all = contentsOfDeleted(writer_.get());
        all.insert(failed_);
        failed_ = all;
        const std::scoped_lock lock(reading_);
        reader_.reset();
        writer_.reset();
    }
    failed_.insert(changes);
    const QString refusal = store(failed_);
    if (refusal.isEmpty()) {
        failed_.clear();
        return {};
    }
    // these alone may still fit on the disk
    if (changes.isEmpty() || !store(changes).isEmpty()) return refusal;
    dropFailed(changes);
    return {};
}

void PreferencesFile::dropFailed(const Changes &changes) {
    for (const QString &key : changes.keys()) failed_.remove(key);
}

/// Also truncates the write-ahead log and deletes backups of damaged files, which still contain the
/// removed values.
QString PreferencesFile::purge(const Changes &removals) {
    QString refusal = write(removals);
    if (!refusal.isEmpty() && writer_) refusal = removeWithoutLog(removals);
    if (writer_)
        sqlite3_exec(writer_.get(), "PRAGMA wal_checkpoint(TRUNCATE)", nullptr, nullptr, nullptr);
    const QFileInfo file(path_);
    for (const QFileInfo &kept : file.dir().entryInfoList({file.fileName() + ".unreadable-*"}))
        QFile::remove(kept.filePath());
    return refusal;
}

/// Removes keys on a full disk, where the write-ahead log can't grow.
QString PreferencesFile::removeWithoutLog(const Changes &removals) {
    const std::scoped_lock lock(reading_);
    reader_.reset();  // an open reader would prevent the change of the journal mode
    QString refusal;
    try {
        run(writer_.get(), "PRAGMA journal_mode = MEMORY");
        commit(removals);
        dropFailed(removals);
    } catch (const PreferencesFailure &failure) {
        sqlite3_exec(writer_.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        refusal = failure.what();
    }
    sqlite3_exec(writer_.get(), "PRAGMA journal_mode = WAL", nullptr, nullptr, nullptr);
    reader_ = connect(sqliteForThisProgram);
    return refusal;
}

/// Commits all changes or none. Returns the error, or an empty string.
QString PreferencesFile::store(const Changes &changes) {
    try {
        if (!writer_) {
            const std::scoped_lock lock(reading_);
            open();
        }
        try {
            commit(changes);
        } catch (const PreferencesDamaged &) {  // in a long value, which `load` doesn't read
            rescue();
            commit(changes);
        }
        return {};
    } catch (const PreferencesFailure &failure) {
        if (writer_) {
            sqlite3_exec(writer_.get(), "ROLLBACK", nullptr, nullptr, nullptr);
            // A checkpoint lets SQLite reuse the log, so that a few more changes fit on a full
            // disk.
            sqlite3_exec(
                writer_.get(), "PRAGMA wal_checkpoint(RESTART)", nullptr, nullptr, nullptr);
        }
        return failure.what();
    }
}

void PreferencesFile::commit(const Changes &changes) {
    if (changes.isEmpty()) return;
    run(writer_.get(), "BEGIN IMMEDIATE");
    for (const auto &[key, value] : changes.asKeyValueRange()) {
        Statement change(writer_.get(),
            value ? "REPLACE INTO preferences VALUES (?, CAST(? AS BLOB))"
                  : "DELETE FROM preferences WHERE key = ?");
        change.bind(1, key);
        if (value) change.bind(2, *value);
        change.next();
    }
    run(writer_.get(), "COMMIT");
}
