#pragma once
#include <QByteArray>
#include <QString>
#include <optional>

enum class AppFlavor { local, stg, prd };

/// What the build and, in the flavour `local`, the developer decided.
namespace Env {
AppFlavor resolveFlavor();
QByteArray baseUrl();
/// Has the voices that a learner can download. The development server plays it.
QByteArray voiceFiles(const QByteArray &server);
/// How Google knows this application.
QByteArray googleClient();
inline bool isProd() { return resolveFlavor() == AppFlavor::prd; }

/// Signs in by itself at the start, from the variables QUELTA_EMAIL and QUELTA_PASSWORD. In the
/// flavour `local` only.
struct Credentials {
    QString email, password;
};
std::optional<Credentials> devAutoLogin();
}  // namespace Env
