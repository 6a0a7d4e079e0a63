#pragma once
#include "core/http/http.h"

class QTcpServer;
class QTcpSocket;
class QUrl;

/// Where Google asks somebody for their account, and where it vouches for them.
struct GooglePages {
    QByteArray consent = "https://accounts.google.com/o/oauth2/v2/auth",
               token = "https://oauth2.googleapis.com/token";
    // how Google knows Quelta
    QByteArray client;
    std::function<bool(const QUrl &)> openBrowser;
    std::chrono::milliseconds patience = std::chrono::minutes(2);
};

/// Lets Google ask in the browser whose account it is. The browser brings the answer back to this
/// program, which alone can make use of it.
class GoogleAuth : public QObject {
public:
    explicit GoogleAuth(HttpClient &web, GooglePages pages) : web_(web), pages_(std::move(pages)) {}
    /// Gives the identity token, or nothing when the learner thinks better of it. A newer question
    /// takes the place of the one before.
    Task<std::optional<QString>> signIn() { return signIn(runs_.start()); }

private:
    Task<std::optional<QString>> signIn(Run);
    /// What the browser brings: a code, or nothing after a refusal. Who doesn't know `state` isn't
    /// heard.
    Task<std::optional<QString>> codeFrom(std::shared_ptr<QTcpServer> door, QString state);
    Task<QString> tokenFor(QString code, QByteArray back, QByteArray proof);

    HttpClient &web_;
    const GooglePages pages_;
    LatestOnly runs_;
};
