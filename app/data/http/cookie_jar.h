#pragma once
#include "native/secure_store.h"
#include <QNetworkCookieJar>

/// The cookies of the session, kept as secrets across runs: one entry for each host, one for cookies of whole domains, one that lists them.
class CookieJar : public QObject {
public:
    explicit CookieJar(SecureStore &secrets) : secrets_(secrets) {}
    /// The value of the header "Cookie" for a request.
    Task<QByteArray> header(QUrl url);
    /// Keeps what an answer sets. Each value is one header "Set-Cookie".
    Task<> take(QUrl url, QList<QByteArray> values);
    Task<> deleteAll();

private:
    struct Cookies : QNetworkCookieJar {
        using QNetworkCookieJar::allCookies;
        using QNetworkCookieJar::setAllCookies;
    };
    Task<> load();
    Task<> loaded();
    Task<> save();

    SecureStore &secrets_;
    Cookies cookies_;
    QMap<QString, QString> stored_;  // what lies in the store, by entry
    std::optional<Task<>> loading_;
    bool read_ = false;
};
