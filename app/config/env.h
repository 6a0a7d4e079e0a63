#pragma once
#include <QByteArray>
#include <QString>
#include <optional>

enum class AppFlavor { local, stg, prd };

/// Configuration from the build and, in the flavour `local`, from the environment.
namespace Env {
AppFlavor resolveFlavor();
QByteArray baseUrl();
/// Base URL of the downloadable voices. The flavour `local` gets them from the development server.
QByteArray voiceFiles(const QByteArray &server);
/// The OAuth client ID for the sign-in with Google.
QByteArray googleClient();
inline bool isProd() { return resolveFlavor() == AppFlavor::prd; }

/// Account for an automatic sign-in at the start, from the variables QUELTA_EMAIL and
/// QUELTA_PASSWORD. Only in the flavour `local`.
struct Credentials {
    QString email, password;
};
std::optional<Credentials> devAutoLogin();
}  // namespace Env
