#include "routing/auth_guard.h"
#include <QtTest>

static const QString extension = "/settings/extension-connect/0123abcd-0123-4567-89ab-0123456789ab";

class TestAuthGuard : public QObject {
    Q_OBJECT
private slots:
    void redirectsByState_data();
    void redirectsByState();
    void keepsLinkDuringSignIn_data();
    void keepsLinkDuringSignIn();
};

void TestAuthGuard::redirectsByState_data() {
    QTest::addColumn<int>("standing");
    QTest::addColumn<QString>("location");
    QTest::addColumn<QString>("leadsTo");
    const auto row = [](Standing standing, const char *location, const char *leadsTo) {
        QTest::addRow("%d %s", int(standing), location) << int(standing) << location << leadsTo;
    };
    row(Standing::Unknown, "/splash", "");
    row(Standing::Unknown, "/login", "/splash");
    row(Standing::Unknown, "/words/42", "/splash");
    row(Standing::Offline, "/splash", "/login");
    row(Standing::Offline, "/words", "/login");
    row(Standing::SignedOut, "/splash", "/login");
    row(Standing::SignedOut, "/signup", "");
    row(Standing::SignedOut, "/consent", "/login");
    row(Standing::SignedOut, "/words", "/login");
    row(Standing::NeedsConsent, "/words", "/consent");
    row(Standing::NeedsConsent, "/consent", "");
    row(Standing::NeedsWelcome, "/consent", "/welcome");
    row(Standing::NeedsWelcome, "/welcome", "");
    row(Standing::Ready, "/login", "/words");
    row(Standing::Ready, "/welcome", "/words");
    row(Standing::Ready, "/settings/profile", "");
}

void TestAuthGuard::redirectsByState() {
    QFETCH(int, standing);
    QFETCH(QString, location);
    AuthGuard guard([&] { return Standing(standing); });
    QTEST(guard(location), "leadsTo");
}

/// Opens a deep link at the start and follows these steps. Only the last redirect is compared.
void TestAuthGuard::keepsLinkDuringSignIn_data() {
    using Steps = QList<std::pair<int, QString>>;
    QTest::addColumn<Steps>("steps");
    QTest::addColumn<QString>("leadsTo");
    const auto at = [](Standing standing, const QString &location) {
        return std::pair(int(standing), location);
    };
    const auto unknown = Standing::Unknown, offline = Standing::Offline, out = Standing::SignedOut,
               consent = Standing::NeedsConsent, welcome = Standing::NeedsWelcome,
               ready = Standing::Ready;
    QTest::newRow("a restored session opens it")
        << Steps{at(unknown, "/wordbooks/42"), at(ready, "/splash")} << "/wordbooks/42";
    QTest::newRow("with all that it says")
        << Steps{at(unknown, "/words/create?q=猫"), at(ready, "/splash")} << "/words/create?q=猫";
    QTest::newRow("a sign-in forgets it") << Steps{at(unknown, "/wordbooks/42"), at(out, "/splash"),
                                                 at(out, "/login"), at(ready, "/login")}
                                          << "/words";
    QTest::newRow("a session that is restored later opens it, too")
        << Steps{at(unknown, "/wordbooks/42"), at(offline, "/splash"), at(offline, "/login"),
               at(ready, "/login")}
        << "/wordbooks/42";
    QTest::newRow("an extension's link survives sign-in, consent and welcome")
        << Steps{at(unknown, extension), at(out, "/splash"), at(out, "/login"),
               at(consent, "/login"), at(welcome, "/consent"), at(ready, "/welcome")}
        << extension;
    QTest::newRow("also one that says more")
        << Steps{at(unknown, extension + "?from=mail"), at(out, "/splash"), at(ready, "/login")}
        << extension + "?from=mail";
    QTest::newRow("and one that comes during the sign-in")
        << Steps{at(out, extension + "?from=mail"), at(out, "/login"), at(consent, "/login"),
               at(ready, "/consent")}
        << extension + "?from=mail";
    QTest::newRow("a malformed one is any other page")
        << Steps{at(out, extension + "0"), at(out, "/login"), at(ready, "/login")} << "/words";
}

void TestAuthGuard::keepsLinkDuringSignIn() {
    using Steps = QList<std::pair<int, QString>>;
    QFETCH(Steps, steps);
    Standing standing;
    AuthGuard guard([&] { return standing; });
    QString leadsTo;
    for (const auto &[now, location] : steps) {
        standing = Standing(now);
        leadsTo = guard(location);
    }
    QTEST(leadsTo, "leadsTo");
}

QTEST_APPLESS_MAIN(TestAuthGuard)
#include "test_auth_guard.moc"
