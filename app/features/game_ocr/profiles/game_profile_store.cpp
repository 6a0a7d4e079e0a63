/*
 * Keeps each profile as numbered settings files, its history as one file of JSON lines per run,
 * and its images as PNG files named by their hash. `open` must come first for writing: it takes
 * the lock that `mayWrite` checks, and without the lock the store only reads. Deletions first
 * rename a folder and then empty it, so that `open` can complete an interrupted one. Reading
 * tolerates damage where it can and reports it through `areWhole` and `isWhole`, while failed file
 * operations mostly throw.
 */
#include "game_profile_store.h"
#include "core/atomic_file.h"
#include "data/local/learner_folder.h"
#include "native/disk.h"
#include <QCryptographicHash>
#include <QDateTime>
#include <QRegularExpression>

// `sound` rejects dots, so no valid profile ID can begin with this prefix.
static const QString deleted = ".delete-";

/// Rejects names that aren't simple, to prevent path traversal.
static QString sound(const QString &name) {
    static const QRegularExpression plain(
        "^[a-zA-Z0-9_-]{1,160}$", QRegularExpression::DontCaptureOption);
    // `$` also matches before a final line break, so "abc\n" would pass the pattern alone.
    if (!plain.match(name).hasMatch() || name.endsWith('\n'))
        throw GameProfileFailure("invalidProfile");
    return name;
}

static void must(bool done) {
    if (!done) throw GameProfileFailure("storageError");
}

static void makeFolder(const QString &path) { must(QDir().mkpath(path)); }

static QByteArray contentOf(const QString &path) {
    QFile file(path);
    must(file.open(QIODevice::ReadOnly));
    return file.readAll();
}

GameProfileStore::GameProfileStore(
    const QString &folder, const QString &flavor, const QString &userId)
    : root_(folder + "/game-ocr/" + sound(flavor) + '/' + folderNameOf(userId)),
      lock_(root_.filePath("writer.lock")) {}

// Without the lock, the store stays a reader and leaves unfinished deletions to the writer.
// Closing the file is what makes `isWriter` false; the writer keeps it open to hold the lock.
void GameProfileStore::open() {
    makeFolder(root_.path());
    if (!lock_.open(QIODevice::Append)) return;
    if (!lockExclusively(lock_)) return lock_.close();
    for (const char *kind : {"profiles", "history"}) {
        const QDir folder(root_.filePath(kind));
        for (const QString &left :
            folder.entryList({deleted + '*'}, QDir::Dirs | QDir::Hidden | QDir::NoSymLinks)) {
            // Only in "profiles" does the rest of the name hold a profile ID: ".delete-abc" leads
            // to the history of "abc". In "history" it is a random ID. The history goes first,
            // since the renamed profile folder is the only record that it has to be deleted.
            if (kind == std::string_view("profiles"))
                QDir(place("history", left.mid(deleted.size()))).removeRecursively();
            QDir(folder.filePath(left)).removeRecursively();
        }
    }
}

void GameProfileStore::mayWrite() const {
    if (!isWriter()) throw GameProfileFailure("profileLocked");
}

QString GameProfileStore::place(const char *kind, const QString &profile) const {
    return root_.filePath(kind) + '/' + sound(profile);
}

// Returns nothing for a file that can't be read or parsed, or whose ID differs from its folder, so
// that the caller can try an earlier revision.
std::optional<CaptureProfile> GameProfileStore::revision(const QString &profile, int number) const {
    const QString path = QString("profiles/%1/settings.%2.json").arg(profile).arg(number);
    try {
        const CaptureProfile found = storedProfile(parseJson(contentOf(root_.filePath(path))));
        if (found.id == profile) return found;
    } catch (const JsonError &) {
    } catch (const GameProfileFailure &) {}
    return {};
}

StoredProfiles GameProfileStore::profiles() const {
    static const QRegularExpression settings("^settings\\.(\\d+)\\.json$");
    StoredProfiles stored;
    const QDir profiles(root_.filePath("profiles"));
    for (const QString &id : profiles.entryList(QDir::Dirs | QDir::NoDotAndDotDot)) {
        QList<int> revisions;
        for (const QString &file : QDir(profiles.filePath(id)).entryList(QDir::Files))
            if (const auto match = settings.match(file); match.hasMatch())
                revisions += match.captured(1).toInt();
        // Sorted as numbers, because by name revision 9 would come before 10.
        std::ranges::sort(revisions, std::greater());
        // Takes the newest readable revision. If 3 is damaged and 2 is readable, the content of 2
        // is returned with the number 3, and `areWhole` becomes false.
        for (const int number : revisions) {
            if (auto found = revision(id, number)) {
                // doesn't reuse the number of a damaged revision
                found->revision = revisions[0];
                stored.all += *found;
                break;
            }
            stored.areWhole = false;
        }
    }
    std::ranges::sort(stored.all, {}, &CaptureProfile::name);
    return stored;
}

void GameProfileStore::save(const CaptureProfile &profile) {
    mayWrite();
    const QString folder = place("profiles", profile.id);
    makeFolder(folder);
    // Each revision has its own file, so earlier ones remain as a fallback for `profiles`.
    must(writeAtomically(QString("%1/settings.%2.json").arg(folder).arg(profile.revision),
        jsonBytes(storedForm(profile))));
}

void GameProfileStore::remove(const QString &profile) {
    mayWrite();
    const QString going = root_.filePath("profiles/" + deleted + profile);
    must(QDir().rename(place("profiles", profile), going));
    // The profile counts as deleted from now on. If the rest fails, the next start completes it.
    try {
        // The history must go before the renamed folder, whose name tells `open` which history is
        // left to delete.
        clearHistory(profile);
        QDir(going).removeRecursively();
    } catch (const GameProfileFailure &) {}
}

// The new name is random, because renaming fails if the target exists, and an earlier clearing may
// have left its folder behind. A profile without a history is no error.
void GameProfileStore::clearHistory(const QString &profile) {
    mayWrite();
    const QString folder = place("history", profile),
                  going = root_.filePath("history/" + deleted + newGameProfileId());
    if (!QFile::exists(folder)) return;
    must(QDir().rename(folder, going));
    QDir(going).removeRecursively();
}

CaptureHistory GameProfileStore::history(const QString &profile) {
    CaptureHistory history;
    const QDir runs(place("history", profile) + "/runs");
    for (const QString &run : runs.entryList({"*.jsonl"}, QDir::Files)) {
        QByteArray records = contentOf(runs.filePath(run));
        // The length up to the last line break: 4 for "a\nb\npar", and 0 if there is none. Readers
        // skip the rest without truncating, since the writer may be in the middle of appending it.
        const qsizetype whole = records.lastIndexOf('\n') + 1;
        // truncates an incomplete record, left by a crash
        if (whole < records.size() && isWriter()) must(QFile::resize(runs.filePath(run), whole));
        for (qsizetype from = 0, end; from < whole; from = end + 1) {
            end = records.indexOf('\n', from);
            try {
                // A damaged record doesn't stop the ones after it from being read, but marks the
                // history as incomplete.
                history.apply(parseJson(records.mid(from, end - from)));
            } catch (const JsonError &) { history.isWhole = false; }
        }
    }
    history.sort();
    // an unreadable record may need its image
    if (isWriter() && history.isWhole)
        trimImages(profile, QSet(history.images.keyBegin(), history.images.keyEnd()));
    return history;
}

/// Appends a complete record or nothing, since a partial line would corrupt the next one.
void GameProfileStore::append(const QString &profile, const QString &run, Json record) {
    mayWrite();
    const QString folder = place("history", profile) + "/runs";
    makeFolder(folder);
    record["eventId"] = newGameProfileId().toStdString();
    const QByteArray line = jsonBytes(record) + '\n';
    QFile file(folder + '/' + sound(run) + ".jsonl");
    must(file.open(QIODevice::Append | QIODevice::Unbuffered));
    const qint64 before = file.size();
    // Counts as done only once the record is on the disk. Otherwise the file goes back to its
    // former size, and the caller gets a `storageError`.
    if (file.write(line) == line.size() && syncToDisk(file)) return;
    file.resize(before);
    must(false);
}

// The ID is the hash of the content, so the same picture is stored once, and saving it again only
// renews its date. Above 16 MiB nothing is stored.
std::optional<QString> GameProfileStore::saveImage(const QString &profile, const QByteArray &png) {
    mayWrite();
    const qsizetype largest = 16 << 20;
    if (png.size() > largest) return {};
    const QString folder = place("history", profile) + "/images",
                  id = QCryptographicHash::hash(png, QCryptographicHash::Sha256).toHex();
    makeFolder(folder);
    const QFileInfoList others = QDir(folder).entryInfoList({"*.png"}, QDir::Files, QDir::Time);
    QFile file(folder + '/' + id + ".png");
    if (!file.exists()) must(writeAtomically(file.fileName(), png));
    // deletion is by date, so the new file must be the latest even if the clock was ahead
    const QDateTime now = QDateTime::currentDateTime(),
                    latest = others.isEmpty() ? now
                                              : std::max(now, others[0].lastModified().addMSecs(1));
    // Appending opens the file without truncating it, as setting the date needs an open file. If
    // the newest image is dated 12:00:05.000 and the clock says 12:00:00, this one gets
    // 12:00:05.001.
    if (file.open(QIODevice::Append)) file.setFileTime(latest, QFileDevice::FileModificationTime);
    return id;
}

QByteArray GameProfileStore::image(const QString &profile, const QString &id) const {
    const QString path = place("history", profile) + "/images/" + sound(id) + ".png";
    return QFile::exists(path) ? contentOf(path) : QByteArray();
}

void GameProfileStore::removeImage(const QString &profile, const QString &id) {
    mayWrite();
    QFile::remove(place("history", profile) + "/images/" + sound(id) + ".png");
}

void GameProfileStore::trimImages(
    const QString &profile, const std::optional<QSet<QString>> &wanted) {
    mayWrite();
    const int most = 100;
    const qint64 mostBytes = 100 << 20;
    const QDir folder(place("history", profile) + "/images");
    for (const QString &unfinished : folder.entryList({"*.png.*"}, QDir::Files))
        QFile::remove(folder.filePath(unfinished));
    int count = 0;
    qint64 bytes = 0;
    // the newest first
    for (const QFileInfo &file : folder.entryInfoList({"*.png"}, QDir::Files, QDir::Time)) {
        const bool isWanted = !wanted || wanted->contains(file.completeBaseName());
        // Unwanted images don't use up the limits. Sums only grow, so once a limit is passed all
        // older images go: of 60, 50 and 5 MiB, only the first stays.
        if (isWanted) ++count, bytes += file.size();
        if (!isWanted || count > most || bytes > mostBytes) QFile::remove(file.filePath());
    }
}
