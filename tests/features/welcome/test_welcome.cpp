#include "assistive_technology.h"
#include "features/welcome/welcome.h"
#include "learner.h"
#include "onboarding_texts.h"

using namespace std::chrono_literals;

/// The welcome of a new learner.
class TestWelcome : public QObject {
    Q_OBJECT
private slots:
    void init();
    void worksByKeyboard();
    void doubleClickAddsStarterOnce();
    void doubleClickTurnsOnePage();
    void retriesFailedStarter();
    void skippingIsPermanent();
    void worksWithoutServer_data();
    void worksWithoutServer();
    void keepsExtensionLink();
    void navigationEndsTour();
    void skipsWelcomeForLearnersWithWords();
    void startsStudyDaysInMorning();
    void cleanupTestCase() { learner_.reset(); }

private:
    bool arrives() {
        Learner::tryToSignIn(*learner_->app, "a@b.c", "kotoba42").detach();
        return learner_->comesTo("/welcome");
    }
    void goOn(int times) {
        for (int i = 0; i < times; ++i) learner_->press("welcome-primary");
    }
    size_t subscriptions() { return server_.rows("select * from subscriptions").size(); }

    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestWelcome::init() {
    learner_.reset();
    server_.clearFaults();
    server_.rows("delete from accounts where email = 'a@b.c'");
    server_.addAccount("a@b.c", "kotoba42", 0);
    server_.rows("delete from subscriptions");
    server_.rows(
        "delete from words where userId = (select id from accounts where email = 'a@b.c')");
    server_.rows("update accounts set jlptLevel = 4 where email = 'a@b.c'");
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comesTo("/login"));
    learner_->app->texts.setLocale(AppLocale::en);
}

void TestWelcome::worksByKeyboard() {
    QVERIFY(arrives());
    QVERIFY(learner_->reads("welcome-starter-subscribe", "JLPT N4"));
    const auto focused = [&] { return learner_->window.activeFocusItem()->objectName(); };
    QCOMPARE(focused(), "welcome-primary");
    learner_->find("welcome-starter-subscribe")->forceActiveFocus();
    learner_->pressKey(Qt::Key_Space);
    QTRY_COMPARE(focused(), "welcome-primary");
    QCOMPARE(subscriptions(), 1u);

    learner_->pressKey(Qt::Key_Right);
    QCOMPARE(learner_->textOf("welcome-title"), OnboardingTexts(learner_->app->texts).s2Title());
    learner_->pressKey(Qt::Key_Return);
    QVERIFY(!learner_->find("welcome-secondary"));
    learner_->press("welcome-dot-0");
    QCOMPARE(learner_->textOf("welcome-title"), OnboardingTexts(learner_->app->texts).s1Title());
    learner_->press("welcome-dot-2");
    learner_->app->router.back();
    QCOMPARE(learner_->textOf("welcome-title"), OnboardingTexts(learner_->app->texts).s2Title());
    learner_->press("welcome-dot-2");
    learner_->resize({960, 680});
    learner_->pressKey(Qt::Key_Return);
    for (const char *page : {"/words", "/settings", "/settings/manual"}) {
        QVERIFY(learner_->comesTo(page));
        QVERIFY(learner_->sees("tour-card"));
        QTRY_VERIFY(learner_->find("tour-spot"));
        learner_->pressKey(Qt::Key_Return);
    }
    QVERIFY(learner_->comesTo("/words"));
    QTRY_VERIFY(!learner_->find("tour-card"));
    learner_->press("desktop-navigation-4");
    // the scroll position is unchanged
    QVERIFY(learner_->find("settings-account-card")->mapToScene({}).y() > 0);
    learner_->press("desktop-navigation-3");
    QVERIFY(learner_->sees("quiz-next-card"));  // there are words to study
}

void TestWelcome::doubleClickAddsStarterOnce() {
    QVERIFY(arrives());
    const ScreenReader reader;
    const QString done = OnboardingTexts(learner_->app->texts).starterDone();
    learner_->pressTwice("welcome-starter-subscribe");
    QVERIFY(learner_->reads("welcome-starter-subscribe", done));
    QTRY_VERIFY(reader.announced.contains(done));
    QCOMPARE(subscriptions(), 1u);
    learner_->pressKey(Qt::Key_Return);
    QCOMPARE(learner_->textOf("welcome-title"), OnboardingTexts(learner_->app->texts).s2Title());
}

void TestWelcome::doubleClickTurnsOnePage() {
    QVERIFY(arrives());
    learner_->pressTwice("welcome-primary");
    QCOMPARE(learner_->textOf("welcome-title"), OnboardingTexts(learner_->app->texts).s2Title());
    learner_->pressTwice("welcome-primary");
    QCOMPARE(learner_->textOf("welcome-title"), OnboardingTexts(learner_->app->texts).s3Title());
    QCOMPARE(learner_->location(), "/welcome");
}

void TestWelcome::retriesFailedStarter() {
    QVERIFY(arrives());
    QVERIFY(learner_->sees("welcome-starter-subscribe"));
    server_.injectFault({.method = "POST", .status = 500, .times = 1});
    learner_->press("welcome-starter-subscribe");
    QVERIFY(learner_->reads("notice", OnboardingTexts(learner_->app->texts).starterFailed()));
    learner_->press("welcome-starter-subscribe");
    QVERIFY(learner_->reads(
        "welcome-starter-subscribe", OnboardingTexts(learner_->app->texts).starterDone()));
}

void TestWelcome::skippingIsPermanent() {
    QVERIFY(arrives());
    learner_->press("welcome-secondary");
    learner_->press("quelta-confirm-cancel");
    QCOMPARE(learner_->location(), "/welcome");
    learner_->press("welcome-secondary");
    learner_->press("welcome-skip-confirm");
    QVERIFY(learner_->comesTo("/words"));
    learner_->start();
    QVERIFY(learner_->comesTo("/words"));
}

void TestWelcome::worksWithoutServer_data() {
    QTest::addColumn<dev::Fault>("fault");
    QTest::addColumn<bool>("joins");
    QTest::newRow("none for a long time")
        << dev::Fault{.path = "/v1/words", .delay = 7s, .times = 1} << true;
    QTest::newRow("a refusal") << dev::Fault{.path = "/v1/words", .status = 400, .times = 1}
                               << false;
    QTest::newRow("the server is gone")
        << dev::Fault{.method = "GET", .drop = dev::Fault::BeforeWork} << false;
}

void TestWelcome::worksWithoutServer() {
    QFETCH(dev::Fault, fault);
    QFETCH(bool, joins);
    server_.injectFault(fault);
    QVERIFY(arrives());
    QVERIFY(learner_->sees("welcome-primary"));
    QVERIFY(!learner_->find("welcome-starter-subscribe"));
    if (joins) QVERIFY(learner_->sees("welcome-starter-subscribe"));
    goOn(3);
    for (int i = 0; i < 3; ++i) {
        QVERIFY(learner_->sees("tour-spot"));
        learner_->press("tour-next");
    }
    QVERIFY(learner_->comesTo("/words"));
}

void TestWelcome::keepsExtensionLink() {
    const QString link = "/settings/extension-connect/0f5e2c1a-9b7d-4e3f-8a6c-1d2b3c4d5e6f";
    learner_->app->router.go(link);
    QVERIFY(arrives());
    QVERIFY(learner_->sees("welcome-primary"));
    goOn(3);
    QVERIFY(learner_->comesTo("/words"));
    learner_->press("tour-skip");
    QVERIFY(learner_->comesTo(link));
}

void TestWelcome::navigationEndsTour() {
    QVERIFY(arrives());
    QVERIFY(learner_->sees("welcome-primary"));
    goOn(3);
    QVERIFY(learner_->sees("tour-card"));
    learner_->app->router.openExternal("/wordbooks").detach();
    QTRY_VERIFY(!learner_->find("tour-card"));
    QCOMPARE(learner_->location(), "/wordbooks");
}

void TestWelcome::skipsWelcomeForLearnersWithWords() {
    server_.addAccount("b@b.c", "kotoba42");
    QVERIFY(learner_->comeIn("b@b.c", "kotoba42"));
}

void TestWelcome::startsStudyDaysInMorning() {
    const QByteArray before = qgetenv("TZ");
    qputenv("TZ", "Asia/Kolkata");
    tzset();
    const bool came = arrives();
    QTRY_COMPARE(server_
                     .rows("select 1 from settings where notificationHour = 12 and "
                           "notificationMinute = 30")
                     .size(),
        1u);
    qputenv("TZ", before);
    tzset();
    QVERIFY(came);
}

QTEST_MAIN(TestWelcome)
#include "test_welcome.moc"
