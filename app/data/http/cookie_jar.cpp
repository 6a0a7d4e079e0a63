#include "cookie_jar.h"
#include <QUuid>

// The entries of the secure store begin with "cj.".
static const QString prefix = "cj.", indexEntry = ".index", domainsEntry = ".domains";
static const QString sessionKey = "stored_session";

/// The keychain stays closed where nobody has ever signed in. After a sign-out it may still keep
/// what it should have forgotten.
CookieJar::CookieJar(SecureStore &secrets, Preferences &preferences)
    : secrets_(secrets), preferences_(preferences) {
    if (preferences_.text(sessionKey) == QString()) opened().start();
}

bool CookieJar::holdsSession() const {
    return (awaited_ && !preferences_.text(sessionKey).value_or(QString()).isEmpty()) ||
        !session_->alive().isEmpty();
}

/// All wait for one load. After one that failed, the next request tries again.
Task<> CookieJar::opened() {
    if (!loading_ || (loading_->settled() && !read_)) loading_ = load();
    if (awaited_) co_await *loading_;
}

/// What belongs to another session or can't be read is removed.
Task<> CookieJar::load() {
    const QString index = (co_await secrets_.read(prefix + indexEntry)).value_or(QString());
    if (!index.isEmpty()) stored_[indexEntry] = index;
    QStringList entries = index.split('\n', Qt::SkipEmptyParts);
    const QString name = entries.isEmpty() ? QString() : entries.takeFirst();
    const bool current = preferences_.text(sessionKey) == name;
    QList<QNetworkCookie> cookies;
    for (const QString &entry : entries) {
        stored_[entry] = QString();
        if (!current) continue;
        try {
            stored_[entry] = (co_await secrets_.read(prefix + entry)).value_or(QString());
            cookies += QNetworkCookie::parseCookies(stored_[entry].toUtf8());
        } catch (const SecureStoreFailure &) {}
    }
    if (name_.isEmpty()) {  // else somebody has signed in meanwhile
        if (current) name_ = name;
        session_->restore(cookies);
    }
    read_ = true;
    save().start();
}

/// Stores the entries that changed. The store takes them in this order, and those of a later change
/// after them.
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
    // last, so that it never vouches for entries of an earlier session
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
            stored_[entry] = QString();  // the next change tries again
            failure = met;
        }
    }
    if (failure) throw *failure;
}

/// Lets the preferences name the present session. When the disk takes nothing, the next start asks
/// to sign in.
Task<bool> CookieJar::remember() {
    if (preferences_.text(sessionKey).value_or(QString()) == name_) co_return true;
    co_return co_await preferences_.setText(sessionKey, name_);
}

/// A session that a locked keychain hides was none in this run: it goes on when the keychain opens.
Task<> CookieJar::forget() {
    session_ = std::make_shared<Cookies>();
    if (std::exchange(name_, QString()).isEmpty()) co_return;
    const Task<> erased = save();
    if (!co_await remember()) co_await erased;  // now it all depends on the keychain
    // what was asked meanwhile had no cookies, and must not end the next learner's session
    session_ = std::make_shared<Cookies>();
}
