#pragma once
#include <QDateTime>
#include <QElapsedTimer>
#include <QNetworkCookie>
#include <QUrl>

/// The cookies of a session. They expire by the server's clock, since the device's may be wrong.
class Cookies {
public:
    /// The value of the `Cookie` header.
    QByteArray header(const QUrl &url) const;
    /// Stores the cookies of a response. `values` are its `Set-Cookie` headers, `time` is its
    /// `Date`.
    void take(const QUrl &url, const QList<QByteArray> &values, const QDateTime &time);

    QList<QNetworkCookie> alive() const;
    /// Restores stored cookies. They only expire once the server's time is known.
    void restore(const QList<QNetworkCookie> &cookies) { all_ = cookies; }

private:
    QList<QNetworkCookie> all_;
    QDateTime serverTime_;  // the server's time at the last response with cookies
    QElapsedTimer sinceServerTime_;
};
