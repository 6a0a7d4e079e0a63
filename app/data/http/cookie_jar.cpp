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

Task<> CookieJar::loaded() {
    if (!loading_) loading_ = load();
    return *loading_;
}

/// An entry that can't be read is left out, and goes with the next change.
Task<> CookieJar::load() {
    const QString known = (co_await secrets_.read(prefix + indexEntry)).value_or(QString());
    stored_[indexEntry] = known;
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
}

/// Stores the entries that changed. They are written in this order, and a later change after them.
Task<> CookieJar::save() {
    QMap<QString, QString> next;
    for (const QNetworkCookie &cookie : cookies_.allCookies()) {
        if (!isAlive(cookie)) continue;
        const QString entry = cookie.domain().startsWith('.') ? domainsEntry : cookie.domain();
        next[entry] += QString::fromUtf8(cookie.toRawForm()) + '\n';
    }
    next[indexEntry] = next.keys().join('\n');
    const auto before = std::exchange(stored_, next);
    std::vector<Task<>> writes;
    for (const auto &[entry, text] : next.asKeyValueRange())
        if (before.value(entry) != text) writes.push_back(secrets_.write(prefix + entry, text));
    for (const QString &entry : before.keys())
        if (!next.contains(entry)) writes.push_back(secrets_.remove(prefix + entry));
    for (const auto &write : writes) co_await write;
}
