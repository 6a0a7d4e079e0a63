#include "auth_texts.h"
#include "common_texts.h"
#include "data/local/error_log.h"
#include "learner.h"
#include "result_of.h"
#include <QAccessible>

using namespace std::chrono_literals;

class TestSigningIn : public QObject {
    Q_OBJECT
private slots:
    void init() { failOnWarnings(); }
    void aNewLearnerComesIn();
    void staysSignedInAfterARestart();
    void comesInWhenTheServerIsThere();
    void saysThatThereIsNoNetwork_data();
    void saysThatThereIsNoNetwork();
    void theEarlierSessionInterruptsNobody();
    void theEarlierSessionCanBeContinued();
    void aSignInEndsWithItsPage_data();
    void aSignInEndsWithItsPage();
    void aSignInWinsAgainstTheEarlierSession();
    void aDeveloperBeginsWhereAsked();
    void remembersTheAddressOnlyWhenAsked();
    void anotherAddressEmptiesThePassword();
    void newTermsChangeNothingElse();
    void anUnverifiedAddressIsMentionedUntilPutAway();
    void signingOutLasts();
    void saysIfSigningOutMayNotLast();
    void signingOutClosesThePagesAtOnce();
    void aSilentKeychainHoldsNobodyUp();
    void whoRefusesTheTermsSignsOut();
    void forgotThePassword();
    void whatFailsBesideThePageIsInTheLog();
    void eachFailureHasItsSentence();
    void anAccountNeedsAllItsParts();
    void aRefusedAccountSaysWhy();
    void anAccountWhoseAnswerIsLostIsThere();
};

static void signIn(Learner &learner, const QString &email, const QString &password) {
    learner.type("login-email-input", email);
    learner.type("login-password-input", password);
    learner.press("login-submit");
}

static void fillSignUp(Learner &learner, const QString &email, const QString &password) {
    learner.type("signup-email-input", email);
    learner.type("signup-password-input", password);
    learner.type("signup-password-confirm-input", password);
    learner.press("signup-jlpt-4");
    learner.press("signup-terms-checkbox");
    learner.press("signup-privacy-checkbox");
}

/// Opens the link in the latest email.
static void openMail(DevServer &server) {
    const auto mails = server.mails();
    QVERIFY(!mails.empty());
    CurlClient browser;
    const auto page = browser.send({.path = QByteArray::fromStdString(mails.back().link)});
    QTRY_VERIFY(page.settled());
}

void TestSigningIn::aNewLearnerComesIn() {
    DevServer server;
    Learner learner(server);
    QVERIFY(learner.comesTo("/login"));
    learner.pressTwice("login-goto-signup");  // the back button is at the same position
    QCOMPARE(learner.location(), "/signup");
    fillSignUp(learner, "minji@example.com", "kotoba42");
    learner.pressKey(Qt::Key_Return);
    QVERIFY(learner.comesTo("/verify-email"));
    QVERIFY(learner.reads("mail-message", "minji@example.com"));
    learner.press("verify-back-login");
    QVERIFY(learner.reads("login-email-input", "minji@example.com"));  // the address was passed on

    signIn(learner, "minji@example.com", "kotoba42");
    QVERIFY(learner.sees("login-resend-verification"));
    learner.press("quelta-confirm-cancel");
    openMail(server);
    learner.press("login-submit");
    QVERIFY(learner.comesTo("/welcome"));
    learner.press("welcome-secondary");
    learner.press("welcome-skip-confirm");
    QVERIFY(learner.comesTo("/words"));

    learner.press("desktop-navigation-4");
    learner.press("settings-account-card");
    learner.press("settings-logout-button");
    QVERIFY(learner.comesTo("/login"));
    QVERIFY(!learner.app->session);
    QVERIFY(learner.sees("login-email-input"));
    QCOMPARE(learner.textOf("login-email-input"), QString());
    for (const QString &secret : learner.secrets.values) QCOMPARE(secret, QString());
}

void TestSigningIn::staysSignedInAfterARestart() {
    DevServer server;
    Learner learner(server, Demo);
    learner.start("/wordbooks/42");
    QVERIFY(learner.comesTo("/wordbooks/42"));
}

/// The network is established after Quelta's start.
void TestSigningIn::comesInWhenTheServerIsThere() {
    DevServer server;
    Learner learner(server, Demo);
    server.injectFault({.status = 200, .body = "<h1>Welcome to our hotel</h1>"});
    learner.start("/settings/achievements");
    QVERIFY(learner.comesTo("/login"));
    server.clearFaults();
    QVERIFY(learner.comesTo("/settings/achievements"));

    learner.locked = true;  // the server responds, but the session is lost
    learner.start();
    QVERIFY(learner.comesTo("/login"));
    QVERIFY(learner.reads("login-reason", AuthTexts(learner.app->texts).sessionForgotten()));
    const size_t asked = server.requests().size();
    QTest::qWait(6000);
    QCOMPARE(server.requests().size(), asked);
}

void TestSigningIn::saysThatThereIsNoNetwork_data() {
    QTest::addColumn<int>("status");
    QTest::newRow("no answer") << 0;
    QTest::newRow("maintenance") << 503;
}

void TestSigningIn::saysThatThereIsNoNetwork() {
    QFETCH(int, status);
    DevServer server;
    Learner learner(server, Demo);
    const dev::Fault lost{.drop = dev::Fault::BeforeWork};
    server.injectFault(status ? dev::Fault{.status = status} : lost);
    learner.start();
    const QString offline = CommonTexts(learner.app->texts).offline();
    QVERIFY(learner.reads("splash-reason", offline));
    // in the selected theme
    QCOMPARE(learner.window.grabWindow().pixelColor(1, 1), QColor(Qt::white));
    QVERIFY(!learner.find("splash-signin"));
    QVERIFY(learner.comesTo("/login"));
    QVERIFY(learner.reads(
        "login-reason", AuthTexts(learner.app->texts).stillSignedIn() + ' ' + offline));
    signIn(learner, "demo@example.com", "kotoba42");
    QVERIFY(learner.sees("notice"));
    QCOMPARE(learner.textOf("notice").contains(offline), status == 0);
    server.clearFaults();
    QTRY_VERIFY(!learner.find("login-reason"));
    learner.press("login-submit");
    QVERIFY(learner.comesTo("/words"));
}

/// The network comes back while somebody else fills in a form.
void TestSigningIn::theEarlierSessionInterruptsNobody() {
    DevServer server;
    Learner learner(server, Demo);
    server.injectFault({.drop = dev::Fault::BeforeWork});
    learner.start();
    QVERIFY(learner.comesTo("/login"));
    learner.type("login-email-input", "ot");
    server.clearFaults();
    QTRY_VERIFY(!learner.find("login-reason"));
    QCOMPARE(learner.location(), "/login");
    learner.press("login-goto-signup");
    QTest::qWait(6000);
    QCOMPARE(learner.location(), "/signup");
    learner.press("signup-goto-login");
    learner.type("login-email-input", "o");
    learner.pressKey(Qt::Key_Backspace);
    QTRY_COMPARE(learner.location(), "/words");
}

/// The learner has begun to sign in again, since the server couldn't be reached.
void TestSigningIn::theEarlierSessionCanBeContinued() {
    DevServer server;
    Learner learner(server, Demo);
    server.injectFault({.drop = dev::Fault::BeforeWork});
    learner.start();
    QVERIFY(learner.comesTo("/login"));
    learner.type("login-email-input", "demo@");
    QVERIFY(!learner.find("login-resume"));
    server.clearFaults();
    QTRY_VERIFY(learner.find("login-resume"));
    QCOMPARE(learner.textOf("login-resume-email"), "demo@example.com");
    learner.press("login-resume");
    QVERIFY(learner.comesTo("/words"));
}

void TestSigningIn::aSignInEndsWithItsPage_data() {
    QTest::addColumn<QString>("way");
    QTest::newRow("to the sign-up") << "login-goto-signup";
    QTest::newRow("to a new password") << "login-forgot-password";
    QTest::newRow("somebody else types") << "login-email-input";
}

/// The response arrives when the next learner uses the program.
void TestSigningIn::aSignInEndsWithItsPage() {
    QFETCH(QString, way);
    DevServer server;
    server.addAccount("minji@example.com", "kotoba42");
    server.addAccount("other@example.com", "kotoba42");
    server.injectFault({.path = "/v1/auth/login", .delay = 1500ms, .times = 1});
    Learner learner(server);
    const auto giveUp = [&] {
        learner.press(way);
        if (way == "login-email-input") learner.type(way, "other@example.com");
    };
    signIn(learner, "minji@example.com", "kotoba42");
    QTRY_COMPARE(server.requests("POST", "/v1/auth/login").size(), 1u);
    giveUp();
    const QString elsewhere = learner.location();
    QTest::qWait(2000);
    QCOMPARE(learner.location(), elsewhere);

    server.injectFault({.path = "/v1/auth/login", .delay = 1500ms, .times = 1});
    learner.app->router.go("/login");
    signIn(learner, "minji@example.com", "kotoba42");
    QTRY_COMPARE(server.requests("POST", "/v1/auth/login").size(), 2u);
    giveUp();
    learner.app->router.go("/login");
    QVERIFY(learner.comeIn("other@example.com", "kotoba42"));
    QTest::qWait(2000);
    resultOf(learner.app->auth.loadSession());
    QCOMPARE(learner.app->auth.state().user.email, "other@example.com");
}

/// The network comes back while somebody else is signing in.
void TestSigningIn::aSignInWinsAgainstTheEarlierSession() {
    DevServer server;
    server.addAccount("other@example.com", "kotoba42");
    Learner learner(server, Demo);
    server.injectFault({.drop = dev::Fault::BeforeWork});
    learner.start();
    QVERIFY(learner.comesTo("/login"));
    server.clearFaults();
    server.injectFault({.path = "/v1/auth/login", .delay = 7s});
    signIn(learner, "other@example.com", "kotoba42");
    QTRY_COMPARE(learner.location(), "/words");
    QCOMPARE(learner.app->auth.state().user.email, "other@example.com");
}

/// As with `./run --demo /settings/profile`.
void TestSigningIn::aDeveloperBeginsWhereAsked() {
    DevServer server;
    server.addAccount("demo@example.com", "kotoba42");
    qputenv("QUELTA_EMAIL", "demo@example.com");
    qputenv("QUELTA_PASSWORD", "kotoba42");
    Learner learner(server);
    learner.start("/settings/profile");
    QVERIFY(learner.comesTo("/settings/profile"));
    learner.press("quelta-header-back");
    QCOMPARE(learner.location(), "/settings");
    qunsetenv("QUELTA_EMAIL");
}

void TestSigningIn::remembersTheAddressOnlyWhenAsked() {
    DevServer server;
    Learner learner(server);
    const auto startAgain = [&] {
        QVERIFY(learner.reads("notice", "\n"));
        learner.start();
        QVERIFY(learner.comesTo("/login"));
    };
    signIn(learner, "minji@example.com", "wrong");
    startAgain();
    QCOMPARE(learner.textOf("login-email-input"), "");
    learner.type("login-email-input", "minji@example.com");
    learner.type("login-password-input", "wrong");
    learner.press("login-remember-email");
    learner.pressKey(Qt::Key_Return);  // for the form
    startAgain();
    QCOMPARE(learner.textOf("login-email-input"), "minji@example.com");
    QVERIFY(learner.find("login-password-input")->hasActiveFocus());
    const auto isChecked = [&] {
        return learner.find("login-remember-email")->property("checked").toBool();
    };
    learner.type("login-email-input", "minho@example.com");  // who hasn't asked
    QVERIFY(!isChecked());
    learner.type("login-email-input", "minji@example.com");
    QVERIFY(isChecked());
    learner.press("login-remember-email");
    signIn(learner, "minji@example.com", "wrong");
    startAgain();
    QCOMPARE(learner.textOf("login-email-input"), "");
}

void TestSigningIn::anotherAddressEmptiesThePassword() {
    DevServer server;
    Learner learner(server);
    QVERIFY(learner.comesTo("/login"));
    signIn(learner, "minji@exmaple.com", "kotoba42");
    QVERIFY(learner.reads("notice", AuthTexts(learner.app->texts).loginInvalid()));
    learner.press("login-email-input");
    learner.pressKey(Qt::Key_End);
    learner.pressKey(Qt::Key_Backspace);  // a correction
    QCOMPARE(learner.textOf("login-password-input"), "kotoba42");
    learner.type("login-email-input", "minho@example.com");
    QCOMPARE(learner.textOf("login-password-input"), "");
}

void TestSigningIn::newTermsChangeNothingElse() {
    DevServer server;
    server.addAccount("minji@example.com", "kotoba42");
    server.rows(
        "update accounts set termsAgreedAt = null, jlptLevel = 1, nickname = '<img src=x> "
        "<b>민지</b>'");
    Learner learner(server);
    signIn(learner, "minji@example.com", "kotoba42");
    QVERIFY(learner.comesTo("/consent"));
    learner.app->router.go("/words");
    QCOMPARE(learner.location(), "/consent");
    QVERIFY(!learner.find("consent-submit")->isEnabled());
    learner.press("consent-terms-checkbox");
    learner.press("consent-privacy-checkbox");
    learner.pressKey(Qt::Key_Return);
    QVERIFY(learner.comesTo("/words"));
    QCOMPARE(server.requests("PUT", "/v1/profile").back().body,
        R"({"avatarUrl":null,"jlptLevel":1,"nickname":null,"studyPurpose":null})");
    learner.press("desktop-navigation-4");
    QVERIFY(learner.sees("settings-account-card"));
    QCOMPARE(learner.textOf("settings-account-card"), "<img src=x> <b>민지</b>");
}

void TestSigningIn::anUnverifiedAddressIsMentionedUntilPutAway() {
    DevServer server;
    server.addAccount("minji@example.com", "kotoba42");
    Learner learner(server);
    const auto verify = [&](bool verified) {
        server.rows(verified ? "update accounts set emailVerifiedAt = '2026-01-01'"
                             : "update accounts set emailVerifiedAt = null");
        resultOf(learner.app->auth.loadSession());
    };
    QVERIFY(learner.comeIn("minji@example.com", "kotoba42"));
    QVERIFY(!learner.find("email-banner-dismiss"));

    verify(false);
    QVERIFY(learner.sees("email-banner-dismiss"));
    const QQuickItem *banner = learner.find("email-banner-dismiss"),
                     *page = learner.app->router.tabStack(0).top()->item();
    // without covering buttons of the page
    QTRY_VERIFY(page->mapToScene({}).y() >= banner->mapToScene({0, banner->height()}).y());
    verify(true);
    QTRY_VERIFY(!learner.find("email-banner-dismiss"));
    QTRY_COMPARE(page->mapToScene({}).y(), 0);

    verify(false);
    learner.press("email-banner-dismiss");
    QTRY_VERIFY(!learner.find("email-banner-dismiss"));
    learner.press("desktop-navigation-1");
    QVERIFY(!learner.find("email-banner-dismiss"));

    verify(true);
    resultOf(learner.app->auth.signOut());
    QVERIFY(learner.comesTo("/login"));
    Learner::tryToSignIn(*learner.app, "minji@example.com", "kotoba42").detach();
    QVERIFY(learner.comesTo("/words"));
    verify(false);
    QVERIFY(learner.sees("email-banner-dismiss"));
}

void TestSigningIn::signingOutLasts() {
    DevServer server;
    server.addAccount("minji@example.com", "kotoba42");
    server.injectFault({.path = "/v1/auth/logout", .delay = 60s});
    Learner learner(server);
    const auto signOut = [&] {
        learner.press("desktop-navigation-4");
        learner.press("settings-account-card");
        learner.press("settings-logout-button");
        QVERIFY(learner.comesTo("/login"));
    };
    const auto restart = [&](bool locked) {
        learner.locked = locked;
        learner.start();
    };
    QVERIFY(learner.comeIn("minji@example.com", "kotoba42"));
    signOut();  // without waiting for the server
    restart(false);
    QVERIFY(learner.comesTo("/login"));

    signIn(learner, "minji@example.com", "kotoba42");
    QVERIFY(learner.comesTo("/words"));
    learner.locked = true;
    signOut();
    restart(false);
    QVERIFY(learner.comesTo("/login"));
    QTRY_VERIFY(learner.secrets.values.isEmpty());

    signIn(learner, "minji@example.com", "kotoba42");
    QVERIFY(learner.comesTo("/words"));
    restart(true);
    QVERIFY(learner.comesTo("/login"));
    restart(false);  // no sign-out
    QVERIFY(learner.comesTo("/words"));
    restart(true);
    signIn(learner, "minji@example.com", "kotoba42");
    QVERIFY(learner.comesTo("/words"));
    signOut();
    restart(false);
    QVERIFY(learner.comesTo("/login"));
}

/// The disk refuses to store it, and the server only hears of it the second time.
void TestSigningIn::saysIfSigningOutMayNotLast() {
    DevServer server;
    server.addAccount("minji@example.com", "kotoba42");
    server.injectFault(
        {.path = "/v1/auth/logout", .delay = 300ms, .drop = dev::Fault::BeforeWork, .times = 1});
    Learner learner(server);
    const QString warning = AuthTexts(learner.app->texts).signOutNotStored();
    for (const bool lasts : {false, true}) {
        const QString stored = learner.folder() + "/session";
        QDir().rmdir(stored);
        QVERIFY(learner.comeIn("minji@example.com", "kotoba42"));
        QTRY_VERIFY(QFileInfo(stored).size() > 0);
        QVERIFY(QFile::remove(stored) && QDir().mkdir(stored));
        learner.press("desktop-navigation-4");
        learner.press("settings-account-card");
        learner.press("settings-logout-button");
        QVERIFY(learner.comesTo("/login"));
        if (lasts) break;
        QVERIFY(learner.reads("notice", warning));
        learner.app->kit.notices.dismiss();
    }
    QTRY_COMPARE(server.rows("select 1 from sessions").size(), 1u);
    QTest::qWait(300);
    QVERIFY(learner.app->kit.notices.text() != warning);
}

/// Words are still being added when the learner signs out.
void TestSigningIn::signingOutClosesThePagesAtOnce() {
    DevServer server;
    server.addAccount("minji@example.com", "kotoba42");
    Learner learner(server);
    const auto signOutSlowly = [&] {
        server.clearFaults();
        QVERIFY(learner.comeIn("minji@example.com", "kotoba42"));
        server.injectFault({.method = "POST", .path = "/v1/words", .delay = 1500ms});
        learner.app->router.go("/words/scan-text", "本を読む。");
        learner.press("scan-select-all");
        learner.press("scan-add-button");
        learner.app->router.go("/words");  // the page would ask
        learner.app->router.go("/settings/profile");
        learner.press("settings-logout-button");
        QVERIFY(learner.reads("splash-reason", AuthTexts(learner.app->texts).signingOut()));
        learner.app->router.go("/assistant");
        QCOMPARE(learner.location(), "/splash");
    };
    signOutSlowly();
    QVERIFY(learner.comesTo("/login"));
    signOutSlowly();
    learner.start();  // as after closing the window
    QVERIFY(learner.comesTo("/login"));
    QVERIFY(!learner.find("login-reason"));
}

void TestSigningIn::aSilentKeychainHoldsNobodyUp() {
    DevServer server;
    server.addAccount("minji@example.com", "kotoba42");
    server.addAccount("other@example.com", "kotoba42");
    Learner learner(server);
    QVERIFY(learner.comeIn("minji@example.com", "kotoba42"));
    const auto restart = [&] {
        learner.silent = true;
        learner.start();
        learner.press("splash-signin");
        QVERIFY(learner.comesTo("/login"));
    };
    restart();
    learner.silent = false;
    QVERIFY(learner.comesTo("/words"));  // the keychain was unlocked

    restart();
    signIn(learner, "other@example.com", "kotoba42");
    QVERIFY(learner.comesTo("/words"));
    const QString other = learner.app->auth.userId();
    learner.silent = false;
    QTest::qWait(300);
    QCOMPARE(learner.app->auth.userId(), other);
    learner.start();
    QVERIFY(learner.comesTo("/words"));
    QCOMPARE(learner.app->auth.userId(), other);
}

void TestSigningIn::whoRefusesTheTermsSignsOut() {
    DevServer server;
    server.addAccount("minji@example.com", "kotoba42");
    server.rows("update accounts set termsAgreedAt = null");
    Learner learner(server);
    signIn(learner, "minji@example.com", "kotoba42");
    QVERIFY(learner.comesTo("/consent"));
    learner.press("consent-signout");
    QVERIFY(learner.comesTo("/login"));
}

void TestSigningIn::forgotThePassword() {
    DevServer server;
    server.addAccount("minji@example.com", "kotoba42");
    Learner learner(server);
    learner.press("login-forgot-password");
    learner.type("forgot-password-email-input", "minji@example.com");
    learner.press("forgot-password-back-to-login");
    QVERIFY(learner.comesTo("/login"));
    QCOMPARE(learner.textOf("login-email-input"), "minji@example.com");
    learner.press("login-forgot-password");
    learner.press("forgot-password-submit");
    QVERIFY(learner.reads("forgot-password-resend", "60"));
    QCOMPARE(server.mails().size(), 1u);
    learner.press("forgot-password-resend");  // not available yet
    learner.press("forgot-password-back-to-login-sent");
    QVERIFY(learner.comesTo("/login"));
    QCOMPARE(learner.textOf("login-email-input"), "minji@example.com");
    QCOMPARE(server.mails().size(), 1u);
}

void TestSigningIn::whatFailsBesideThePageIsInTheLog() {
    DevServer server;
    server.addAccount("minji@example.com", "kotoba42");
    server.injectFault({.path = "/v1/study/due-count", .status = 500});
    Learner learner(server);
    QVERIFY(learner.comeIn("minji@example.com", "kotoba42"));
    QTRY_VERIFY(learner.app->errorLog.entries().join(' ').contains("HTTP 500"));
}

void TestSigningIn::eachFailureHasItsSentence() {
    const struct {
        int status;
        const char *body, *sentence;
    } failures[] = {
        {500, "", "Please try again shortly."},
        {401, "{}", "Check your account or password."},
        {429, "{}", "Please try again shortly."},
        // of a captive portal
        {200, "<html>", "Can't reach Quelta."},
        {302, "", "Can't reach Quelta."},
        {403, "<html>", "Can't reach Quelta."},
    };
    DevServer server;
    Learner learner(server);
    learner.app->texts.setLocale(AppLocale::en);
    for (const auto &failure : failures) {
        server.injectFault({.method = "POST",
            .path = "/v1/auth/login",
            .status = failure.status,
            .body = failure.body,
            .times = 1});
        learner.app->kit.notices.dismiss();
        signIn(learner, "minji@example.com", "wrong");
        QVERIFY(learner.reads("notice", failure.sentence));
        QCOMPARE(learner.textOf("login-email-input"), "minji@example.com");
        QCOMPARE(learner.textOf("login-password-input"), "wrong");
        QVERIFY(!learner.find("login-submit")->property("busy").toBool());
        // another password is typed at once
        QCOMPARE(learner.find("login-password-input")->hasActiveFocus(), failure.status == 401);
    }
}

void TestSigningIn::anAccountNeedsAllItsParts() {
    const struct {
        const char *email, *password, *again;
        bool enough;
    } forms[] = {
        {"  minji@mail.example.com ", "kotobas4", "kotobas4", true},
        {"minji@example", "kotobas4", "kotobas4", false},
        {"@example.com", "kotobas4", "kotobas4", false},
        {"min ji@example.com", "kotobas4", "kotobas4", false},
        {"minji@@example.com", "kotobas4", "kotobas4", false},
        {"minji@example.com", "kotoba4", "kotoba4", false},
        {"minji@example.com", "kotobako", "kotobako", false},
        {"minji@example.com", "20260102", "20260102", false},
        {"minji@example.com", "ｋｏｔｏｂａ４２", "ｋｏｔｏｂａ４２", false},
        {"minji@example.com", "kotobas4", "Kotobas4", false},
        {"minji@example.com", "kotobas4", "kotobas4", true},
    };
    DevServer server;
    Learner learner(server);
    learner.press("login-goto-signup");
    fillSignUp(learner, "minji@example.com", "kotoba42");
    const auto canSubmit = [&] { return learner.find("signup-submit")->isEnabled(); };
    const QPointF place = learner.find("signup-submit")->mapToScene({});
    for (const auto &form : forms) {
        learner.type("signup-email-input", form.email);
        learner.type("signup-password-input", form.password);
        learner.type("signup-password-confirm-input", form.again);
        QVERIFY2(canSubmit() == form.enough,
            qPrintable(QString("%1, %2, %3").arg(form.email, form.password, form.again)));
        learner.window.grabWindow();
        // regardless of error messages
        QCOMPARE(learner.find("signup-submit")->mapToScene({}), place);
    }
    learner.type("signup-email-input", "민지@");
    const auto fault = [&] {
        return QAccessible::queryAccessibleInterface(learner.find("signup-email-input"))
            ->text(QAccessible::Description);
    };
    learner.pressKey(Qt::Key_Tab);
    QCOMPARE(fault(), AuthTexts(learner.app->texts).emailForm());
    learner.type("signup-email-input", "minji@example.com");
    QCOMPARE(fault(), "");
    for (const char *agreement : {"signup-terms-checkbox", "signup-privacy-checkbox"}) {
        learner.press(agreement);
        QVERIFY(!canSubmit());
        learner.press(agreement);
        QVERIFY(canSubmit());
    }
}

void TestSigningIn::aRefusedAccountSaysWhy() {
    const struct {
        int status;
        const char *body, *besideTheEmail, *notice;
    } refusals[] = {
        {400, R"({"errors":{"password":"Too common","email":"Not this one"}})", "Not this one", ""},
        {400, R"({"errors":{"nickname":"Too long","email":"Not this one"}})", "Not this one",
            "Too long"},
        {400, R"({"detail":"Not today"})", "", "Not today"},
        {409, R"({"errors":{"email":"Taken"},"detail":"Taken"})", "",
            "This email is already registered"},
        {500, R"({"detail":"NullPointerException"})", "",
            "Sign up failed. Please try again shortly"},
    };
    DevServer server;
    Learner learner(server);
    learner.app->texts.setLocale(AppLocale::en);
    learner.press("login-goto-signup");
    fillSignUp(learner, "minji@example.com", "kotoba42");
    for (const auto &refusal : refusals) {
        server.injectFault({.path = "/v1/auth/signup",
            .status = refusal.status,
            .body = refusal.body,
            .times = 1});
        learner.app->kit.notices.dismiss();
        learner.press("signup-submit");
        QTRY_VERIFY(!learner.find("signup-submit")->property("busy").toBool());
        QCOMPARE(QAccessible::queryAccessibleInterface(learner.find("signup-email-input"))
                     ->text(QAccessible::Description),
            refusal.besideTheEmail);
        QCOMPARE(learner.app->kit.notices.text(), refusal.notice);
    }
    learner.press("signup-goto-login");  // with an account that exists
    QCOMPARE(learner.textOf("login-email-input"), "minji@example.com");
}

void TestSigningIn::anAccountWhoseAnswerIsLostIsThere() {
    DevServer server;
    server.injectFault({.path = "/v1/auth/signup", .drop = dev::Fault::AfterWork, .times = 1});
    Learner learner(server);
    learner.press("login-goto-signup");
    fillSignUp(learner, "minji@example.com", "kotoba42");
    learner.press("signup-submit");
    QVERIFY(learner.reads("notice", CommonTexts(learner.app->texts).offline()));
    learner.press("signup-submit");
    QVERIFY(learner.comesTo("/verify-email"));
}

QTEST_MAIN(TestSigningIn)
#include "test_signing_in.moc"
