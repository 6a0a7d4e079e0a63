#include "env.h"
#include <QtGlobal>

AppFlavor Env::resolveFlavor() {
    constexpr std::string_view name = QUELTA_FLAVOR;
    return name == "prd" ? AppFlavor::prd : name == "stg" ? AppFlavor::stg : AppFlavor::local;
}

QByteArray Env::baseUrl() {
    switch (resolveFlavor()) {
    case AppFlavor::prd: return QUELTA_SERVER_PRD;
    case AppFlavor::stg: return QUELTA_SERVER_STG;
    case AppFlavor::local: break;
    }
    const QByteArray other = qgetenv("QUELTA_SERVER");
    return other.isEmpty() ? "http://localhost:8080" : other;
}

QByteArray Env::voiceFiles(const QByteArray &server) {
    return resolveFlavor() == AppFlavor::local ? server + "/voices"
                                               : QByteArray(QUELTA_VOICE_FILES);
}

QByteArray Env::googleClient() { return QUELTA_GOOGLE_CLIENT; }

std::optional<Env::Credentials> Env::devAutoLogin() {
    const QString email = qEnvironmentVariable("QUELTA_EMAIL"),
                  password = qEnvironmentVariable("QUELTA_PASSWORD");
    if (resolveFlavor() != AppFlavor::local || email.isEmpty() || password.isEmpty()) return {};
    return Credentials{.email = email, .password = password};
}
