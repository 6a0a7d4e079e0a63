#include "cookie_jar.h"
#include <QDateTime>
#include <QNetworkCookie>

// The entries of the secure store begin with "cj.".
static const QString prefix = "cj.", indexEntry = ".index", domainsEntry = ".domains";

static bool isAlive(const QNetworkCookie &cookie) {
    return cookie.isSessionCookie() || cookie.expirationDate() > QDateTime::currentDateTimeUtc();
}

Task<QByteArray> CookieJar::header(QUrl url) {
    co_await loaded();
    QByteArrayList pairs;
    for (const auto &cookie : cookies_.cookiesForUrl(url)) pairs += cookie.toRawForm(QNetworkCookie::NameAndValueOnly);
    co_return pairs.join("; ");
}

Task<> CookieJar::take(QUrl url, QList<QByteArray> values) {
    co_await loaded();
    for (const QByteArray &value : values) cookies_.setCookiesFromUrl(QNetworkCookie::parseCookies(value), url);
    co_await save();
}

Task<> CookieJar::deleteAll() {
    co_await loaded();
    cookies_.setAllCookies({});
    co_await save();
}

/// All wait for one load. After one that failed, the next request tries again.
Task<> CookieJar::loaded() {
    if (!loading_ || (loading_->settled() && !read_)) loading_ = load();
    return *loading_;
}

/// Entries that can't be read and cookies that have expired are removed.
Task<> CookieJar::load() {
    const QString known = (co_await secrets_.read(prefix + indexEntry)).value_or(QString());
    if (!known.isEmpty()) stored_[indexEntry] = known;
    QList<QNetworkCookie> cookies;
    for (const QString &entry : known.split('\n', Qt::SkipEmptyParts)) {
        stored_[entry] = QString();
        try {
            const QString text = (co_await secrets_.read(prefix + entry)).value_or(QString());
            stored_[entry] = text;
            for (const auto &cookie : QNetworkCookie::parseCookies(text.toUtf8()))
                if (isAlive(cookie)) cookies += cookie;
        } catch (const SecureStoreFailure &) {
        }
    }
    cookies_.setAllCookies(cookies);
    read_ = true;
    save().start();
}

/// Stores the entries that changed. The store takes them in this order, and those of a later change after them.
Task<> CookieJar::save() {
    QMap<QString, QString> next;
    for (const QNetworkCookie &cookie : cookies_.allCookies()) {
        if (!isAlive(cookie)) continue;
        const QString entry = cookie.domain().startsWith('.') ? domainsEntry : cookie.domain();
        next[entry] += QString::fromUtf8(cookie.toRawForm()) + '\n';
    }
    if (!next.isEmpty()) next[indexEntry] = next.keys().join('\n');
    const auto before = std::exchange(stored_, next);
    std::vector<std::pair<QString, Task<>>> writes;
    for (const auto &[entry, text] : next.asKeyValueRange())
        if (before.value(entry) != text) writes.emplace_back(entry, secrets_.write(prefix + entry, text));
    for (const QString &entry : before.keys())
        if (!next.contains(entry)) writes.emplace_back(entry, secrets_.remove(prefix + entry));
    std::optional<SecureStoreFailure> failure;
    for (const auto &[entry, write] : writes) {
        try {
            co_await write;
        } catch (const SecureStoreFailure &met) {
            stored_[entry] = QString();  // the next change tries again
            failure = met;
        }
    }
    if (failure) throw *failure;
}
