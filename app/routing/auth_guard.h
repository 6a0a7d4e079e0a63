#pragma once
#include <QString>
#include <functional>

/// How far the learner has come on the way into the application.
enum class Standing { Unknown, SignedOut, NeedsConsent, NeedsWelcome, Ready };

/// A link that approves the connection of a browser extension.
bool isExtensionConnectLocation(const QString &location);

/// Decides for every navigation where the learner may be, and remembers one link across the way in.
class AuthGuard {
public:
    explicit AuthGuard(std::function<Standing()> standing) : standing_(std::move(standing)) {}
    /// Names the location to go to instead, or nothing to stay.
    QString operator()(const QString &location);

private:
    QString whileUnknown(const QString &location);
    QString whileSignedOut(const QString &location);
    QString detour(const QString &location, const QString &only);
    QString whenReady(const QString &location);

    std::function<Standing()> standing_;
    QString remembered_;
};
