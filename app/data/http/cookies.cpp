#include "cookies.h"
#include <QNetworkCookieJar>
#include <QRegularExpression>

namespace {

/// Qt's rules for matching cookies and URLs.
struct Rules : QNetworkCookieJar {
    using QNetworkCookieJar::setAllCookies;
    using QNetworkCookieJar::validateCookie;
};

/// `Max-Age`, which overrides `Expires`.
std::optional<qint64> maxAge(const QByteArray &value) {
    static const QRegularExpression attribute(
        R"(;\s*max-age\s*=\s*(-?\d+))", QRegularExpression::CaseInsensitiveOption);
    const auto found = attribute.match(QString::fromLatin1(value));
    if (!found.hasMatch()) return {};
    return qint64(std::clamp(found.captured(1).toDouble(), 0., 1e9));
}

}  // namespace

QByteArray Cookies::header(const QUrl &url) const {
    QList<QNetworkCookie> cookies = alive();
    // or Qt would compare it with the device's clock
    for (QNetworkCookie &cookie : cookies) cookie.setExpirationDate({});
    Rules rules;
    rules.setAllCookies(cookies);
    QByteArrayList pairs;
    for (const QNetworkCookie &cookie : rules.cookiesForUrl(url))
        pairs += cookie.toRawForm(QNetworkCookie::NameAndValueOnly);
    return pairs.join("; ");
}

void Cookies::take(const QUrl &url, const QList<QByteArray> &values, const QDateTime &time) {
    serverTime_ = time;
    sinceServerTime_.start();
    for (const QByteArray &value : values) {
        for (QNetworkCookie cookie : QNetworkCookie::parseCookies(value)) {
            if (const auto age = maxAge(value)) cookie.setExpirationDate(time.addSecs(*age));
            cookie.normalize(url);
            if (!Rules().validateCookie(cookie, url)) continue;
            all_.removeIf(
                [&](const QNetworkCookie &before) { return before.hasSameIdentifier(cookie); });
            all_ += cookie;
        }
    }
    all_ = alive();
}

QList<QNetworkCookie> Cookies::alive() const {
    QList<QNetworkCookie> alive = all_;
    if (serverTime_.isValid()) {
        const QDateTime now = serverTime_.addMSecs(sinceServerTime_.elapsed());
        alive.removeIf([&](const QNetworkCookie &cookie) {
            return !cookie.isSessionCookie() && cookie.expirationDate() <= now;
        });
    }
    return alive;
}
