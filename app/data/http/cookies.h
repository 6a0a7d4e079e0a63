#pragma once
#include <QDateTime>
#include <QElapsedTimer>
#include <QNetworkCookie>
#include <QUrl>

/// The cookies of one session. They end by the server's clock, since the device's may be wrong now
/// and right later.
class Cookies {
public:
    /// The value of the header "Cookie" for a request.
    QByteArray header(const QUrl &url) const;
    /// Keeps what an answer sets that was written at that time. Each value is one header
    /// "Set-Cookie".
    void take(const QUrl &url, const QList<QByteArray> &values, const QDateTime &time);

    QList<QNetworkCookie> alive() const;
    /// Takes over what an earlier run kept. Whether it is still good is known when the server has
    /// told the time.
    void restore(const QList<QNetworkCookie> &cookies) { all_ = cookies; }

private:
    QList<QNetworkCookie> all_;
    QDateTime told_;  // by the server, with the newest cookies
    QElapsedTimer sinceTold_;
};
