#include "auth_guard.h"
#include <QRegularExpression>

static bool isSignInLocation(const QString &location) {
    static const QStringList all{"/splash", "/login", "/signup", "/verify-email", "/forgot-password"};
    return all.contains(location);
}

static bool isEntryLocation(const QString &location) {
    return isSignInLocation(location) || location == "/welcome" || location == "/consent";
}

bool isExtensionConnectLocation(const QString &location) {
    static const QRegularExpression form(R"(\A/settings/extension-connect/[0-9a-fA-F]{8}(-[0-9a-fA-F]{4}){3}-[0-9a-fA-F]{12}(\?.*)?\z)");
    return form.match(location).hasMatch();
}

QString AuthGuard::operator()(const QString &location) {
    const QString path = location.section('?', 0, 0);
    switch (standing_()) {
    case Standing::Unknown: return whileUnknown(path, location);
    case Standing::SignedOut: return whileSignedOut(path);
    case Standing::NeedsConsent: return detour(path, "/consent");
    case Standing::NeedsWelcome: return detour(path, "/welcome");
    case Standing::Ready: return whenReady(path);
    }
    return {};
}

QString AuthGuard::whileUnknown(const QString &path, const QString &location) {
    if (path == "/splash") return {};
    if (!isEntryLocation(path)) remembered_ = location;
    return "/splash";
}

QString AuthGuard::whileSignedOut(const QString &path) {
    if (isExtensionConnectLocation(path)) remembered_ = path;
    else if (!isExtensionConnectLocation(remembered_) || !isSignInLocation(path)) remembered_.clear();
    return path == "/splash" || !isSignInLocation(path) ? "/login" : QString();
}

QString AuthGuard::detour(const QString &path, const QString &only) {
    if (isExtensionConnectLocation(path)) remembered_ = path;
    else if (!isExtensionConnectLocation(remembered_)) remembered_.clear();
    return path == only ? QString() : only;
}

QString AuthGuard::whenReady(const QString &path) {
    const bool extension = isExtensionConnectLocation(remembered_);
    const QString link = std::exchange(remembered_, {});
    if (extension || (!link.isEmpty() && path == "/splash")) return link == path ? QString() : link;
    return isEntryLocation(path) ? "/words" : QString();
}
