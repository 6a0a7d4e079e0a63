#pragma once
#include <QString>
#include <functional>

/// Progress through sign-in, consent and welcome. `Offline` becomes `Ready` without a sign-in, once
/// the server can be reached.
enum class Standing { Unknown, Offline, SignedOut, NeedsConsent, NeedsWelcome, Ready };

/// Whether the location approves the connection of a browser extension.
bool isExtensionConnectLocation(const QString &location);

/// Route guard. Redirects to the sign-in, the consent or the welcome, and remembers one deep link
/// for afterwards.
class AuthGuard {
public:
    explicit AuthGuard(std::function<Standing()> standing) : standing_(std::move(standing)) {}
    /// Returns the location to redirect to, or an empty string.
    QString operator()(const QString &location);

private:
    QString whileUnknown(const QString &location);
    QString whileSignedOut(const QString &location, bool isOffline);
    QString detour(const QString &location, const QString &only);
    QString whenReady(const QString &location);

    std::function<Standing()> standing_;
    QString remembered_;
};
