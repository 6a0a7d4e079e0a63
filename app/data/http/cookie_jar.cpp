#include "cookie_jar.h"
#include "core/background.h"
#include "native/disk.h"
#include <QUuid>

// The keys in the keychain begin with "cj.".
static const QString prefix = "cj.", indexEntry = ".index", domainsEntry = ".domains";

/// Earlier versions had the name in the preferences, where the tour still puts it.
static std::optional<QString> storedName(const QString &path, const Preferences &preferences) {
    QFile file(path);
    if (!file.open(QFile::ReadOnly)) return preferences.text("stored_session");
    return QString::fromUtf8(file.readAll());
}

/// Empties the file first, which also works on a full disk.
static bool writeName(const QString &path, const QString &name) {
    QFile file(path);
    return file.open(QFile::WriteOnly) && file.write(name.toUtf8()) == name.size() &&
        file.flush() && syncToDisk(file);
}

/// Opens the keychain only if there was a session. An empty name means that somebody signed out,
/// and the keychain may still contain what could not be deleted then.
CookieJar::CookieJar(SecureStore &secrets, const Preferences &preferences, const QString &folder)
    : secrets_(secrets),
      path_(folder + "/session"),
      restorableName_(storedName(path_, preferences)) {
    writer_.setMaxThreadCount(1);
    if (restorableName_ == QString()) opened().detach();
}

const CookieJar::Session &CookieJar::begin() {
    name_.clear();
    return session_ = std::make_shared<Cookies>();
}

bool CookieJar::holdsSession() const {
    return (waits_ && !restorableName_.value_or(QString()).isEmpty()) ||
        !session_->alive().isEmpty();
}

/// Loads once for all callers. After a failure, the next request retries it.
Task<> CookieJar::opened() {
    if (!loading_ || (loading_->settled() && !read_)) loading_ = load();
    if (waits_) co_await *loading_;
}

/// Deletes the entries of other sessions and unreadable ones.
Task<> CookieJar::load() {
    const QString index = (co_await secrets_.read(prefix + indexEntry)).value_or(QString());
    if (!index.isEmpty()) stored_[indexEntry] = index;
    QStringList entries = index.split('\n', Qt::SkipEmptyParts);
    const QString name = entries.isEmpty() ? QString() : entries.takeFirst();
    const bool current = restorableName_ == name;
    QList<QNetworkCookie> cookies;
    for (const QString &entry : entries) {
        stored_[entry] = QString();
        if (!current) continue;
        try {
            stored_[entry] = (co_await secrets_.read(prefix + entry)).value_or(QString());
            cookies += QNetworkCookie::parseCookies(stored_[entry].toUtf8());
        } catch (const SecureStoreFailure &) {}
    }
    if (name_.isEmpty()) {  // otherwise somebody has signed in meanwhile
        if (current) name_ = name;
        session_->restore(cookies);
    }
    read_ = true;
    save().detach();
}

/// Writes the changed entries. The store preserves the order of writes, also between calls.
Task<> CookieJar::save() {
    QMap<QString, QString> next;
    for (const QNetworkCookie &cookie : session_->alive()) {
        const QString entry = cookie.domain().startsWith('.') ? domainsEntry : cookie.domain();
        next[entry] += QString::fromUtf8(cookie.toRawForm()) + '\n';
    }
    if (!next.isEmpty()) {
        if (name_.isEmpty()) name_ = QUuid::createUuid().toString(QUuid::WithoutBraces);
        next[indexEntry] = name_ + '\n' + next.keys().join('\n');
    }
    const auto before = std::exchange(stored_, next);
    QMap<QString, QString> known = before;
    known.insert(next);
    QStringList entries = known.keys();
    // written last, so that it never refers to entries of an earlier session
    if (entries.removeOne(indexEntry)) entries += indexEntry;

    std::vector<std::pair<QString, Task<>>> changes;
    for (const QString &entry : entries) {
        if (!next.contains(entry)) changes.emplace_back(entry, secrets_.remove(prefix + entry));
        else if (before.value(entry) != next[entry])
            changes.emplace_back(entry, secrets_.write(prefix + entry, next[entry]));
    }
    if (!name_.isEmpty()) co_await remember();
    std::optional<SecureStoreFailure> failure;
    for (const auto &[entry, change] : changes) {
        try {
            co_await change;
        } catch (const SecureStoreFailure &met) {
            stored_[entry] = QString();  // retried with the next change
            failure = met;
        }
    }
    if (failure) throw *failure;
}

/// Writes the name of the current session. If that fails, the next start requires a new sign-in.
Task<bool> CookieJar::remember() {
    const QString name = restorable_ ? name_ : QString();
    if (restorableName_ == name) co_return true;
    restorableName_ = name;
    const bool written =
        co_await inBackground([path = path_, name] { return writeName(path, name); }, writer_);
    if (!written) restorableName_.reset();  // retried with the next change
    co_return written;
}

Task<> CookieJar::dontRestore() {
    restorable_ = false;
    if (!name_.isEmpty()) co_await remember();
}

/// Does nothing if the keychain never opened: that session is restored when it does. Fails if the
/// next start may restore the session, since a keychain on a read-only disk only pretends to
/// delete.
Task<> CookieJar::forget() {
    session_ = std::make_shared<Cookies>();
    restorable_ = true;
    // somebody may have replaced a keychain whose password was forgotten; a locked one may open
    // later
    const bool isMissing =
        read_ && !secrets_.isLocked() && !restorableName_.value_or(QString()).isEmpty();
    if (std::exchange(name_, QString()).isEmpty() && !isMissing) co_return;
    const Task<> erased = save();
    const bool written = co_await remember();
    if (!written) co_await erased;
    // requests during this had no cookies, and their failure must not end the next session
    session_ = std::make_shared<Cookies>();
    if (!written) throw SecureStoreFailure("The disk doesn't store that the session has ended");
}
