/*
 * Decides whether a location may be opened, depending on the standing at that moment; an empty
 * result lets it through. The methods share remembered_: whileUnknown() stores a deep link, the
 * sign-in and detour steps keep, replace or drop it, and whenReady() hands it out once.
 */
#include "auth_guard.h"
#include <QRegularExpression>

static QString pathOf(const QString &location) { return location.section('?', 0, 0); }

static bool isSignInLocation(const QString &location) {
    static const QStringList all{
        "/splash", "/login", "/signup", "/verify-email", "/forgot-password"};
    return all.contains(pathOf(location));
}

static bool isEntryLocation(const QString &location) {
    return isSignInLocation(location) || pathOf(location) == "/welcome" ||
        pathOf(location) == "/consent";
}

bool isExtensionConnectLocation(const QString &location) {
    // \A and \z bind the form to the whole string; $ would also accept a final line break.
    static const QRegularExpression form(
        R"(\A/settings/extension-connect/[0-9a-fA-F]{8}(-[0-9a-fA-F]{4}){3}-[0-9a-fA-F]{12}(\?.*)?\z)");
    return form.match(location).hasMatch();
}

QString AuthGuard::operator()(const QString &location) {
    switch (standing_()) {
    case Standing::Unknown: return whileUnknown(location);
    case Standing::Offline: return whileSignedOut(location, true);
    case Standing::SignedOut: return whileSignedOut(location, false);
    case Standing::NeedsConsent: return detour(location, "/consent");
    case Standing::NeedsWelcome: return detour(location, "/welcome");
    case Standing::Ready: return whenReady(location);
    }
    return {};
}

QString AuthGuard::whileUnknown(const QString &location) {
    if (pathOf(location) == "/splash") return {};
    if (!isEntryLocation(location)) remembered_ = location;
    return "/splash";
}

QString AuthGuard::whileSignedOut(const QString &location, bool isOffline) {
    // Between sign-in pages, being offline keeps any link, but being signed out keeps only one for
    // an extension.
    const bool isKept = isOffline || isExtensionConnectLocation(remembered_);
    if (isExtensionConnectLocation(location)) remembered_ = location;
    else if (!isKept || !isSignInLocation(location)) remembered_.clear();
    return pathOf(location) == "/splash" || !isSignInLocation(location) ? "/login" : QString();
}

QString AuthGuard::detour(const QString &location, const QString &only) {
    if (isExtensionConnectLocation(location)) remembered_ = location;
    else if (!isExtensionConnectLocation(remembered_)) remembered_.clear();
    return pathOf(location) == only ? QString() : only;
}

QString AuthGuard::whenReady(const QString &location) {
    const bool extension = isExtensionConnectLocation(remembered_);
    // Cleared even if it isn't followed, so that an old link can't divert a later navigation.
    // "/words/5" is followed from /splash but not from /quiz; an extension link is followed from
    // anywhere.
    const QString link = std::exchange(remembered_, {});
    if (extension || (!link.isEmpty() && isSignInLocation(location)))
        return link == location ? QString() : link;
    return isEntryLocation(location) ? "/words" : QString();
}
