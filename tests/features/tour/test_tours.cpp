#include "assistive_technology.h"
#include "data/local/pending_review_store.h"
#include "features/manual/manual_sections.h"
#include "features/quiz/quiz_session.h"
#include "features/tour/tour.h"
#include "learner.h"

/// The tours of the manual, started in any situation.
class TestTours : public QObject {
    Q_OBJECT
private slots:
    void init();
    void allStepsShowTheirAnchors_data();
    void allStepsShowTheirAnchors();
    void followsTextSize();
    void settingsShowLanguageOfLearner();
    void stepsAreSaid();
    void blocksInputBelow();
    void keepsPendingRatings();
    void endsOnNavigation_data();
    void endsOnNavigation();
    void pageThatEndsItWorks();
    void startsWhileSessionExpires();
    void tabWorksAfterwards();
    void windowCanBeClosed();
    void cleanupTestCase() { learner_.reset(); }

private:
    void begin(const QString &section);
    const TourState &state() const {
        return learner_->find("tour-card")->property("model").value<Tour *>()->state();
    }
    QRectF place(const char *key) const {
        const QQuickItem *item = learner_->find(key);
        return item->mapRectToScene({0, 0, item->width(), item->height()});
    }

    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestTours::init() {
    learner_.reset();
    server_.clearFaults();
    server_.rows("delete from accounts where email = 'a@b.c'");
    server_.addAccount("a@b.c", "kotoba42");
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
}

void TestTours::begin(const QString &section) {
    learner_->app->router.go("/settings/manual");
    const QString row = "manual-section-" + section;
    QVERIFY(learner_->sees(row));
    learner_->find(row)->forceActiveFocus();
    learner_->pressKey(Qt::Key_Return);
    QVERIFY(learner_->sees("tour-card"));
}

void TestTours::allStepsShowTheirAnchors_data() {
    QTest::addColumn<QSize>("window");
    QTest::addColumn<bool>("english");
    QTest::newRow("large, in English") << QSize(1120, 820) << true;
    QTest::newRow("large, in Korean") << QSize(1120, 820) << false;
    QTest::newRow("small, in English") << QSize(960, 680) << true;
    QTest::newRow("small, in Korean") << QSize(960, 680) << false;
}

void TestTours::allStepsShowTheirAnchors() {
    QFETCH(QSize, window);
    QFETCH(bool, english);
    learner_->resize(window);
    learner_->app->texts.setLocale(english ? AppLocale::en : AppLocale::ko);
    QStringList wrong;
    for (const ManualGroup &group : manualGroups(learner_->app->texts)) {
        for (const ManualSection &section : group.sections) {
            begin(section.id);
            for (const TourStep &step : section.steps) {
                QVERIFY2(learner_->reads("tour-title", step.title),
                    qPrintable(section.id + ": " + step.title));
                const QString name = section.id + " " + step.anchor + ": ";
                const QRectF room({}, window), card = place("tour-card");
                if (!room.contains(card)) wrong += name + "the card leaves the window";
                if (!step.anchor.isEmpty() && state().spot.isEmpty())
                    wrong += name + "there is no such thing";
                if (!state().spot.isEmpty()) {
                    const QRectF spot = state().spot, hidden = spot & card;
                    if (!place("tour-spot").contains(spot.center()))
                        wrong += name + "another place is lit";
                    if (!room.contains(spot)) wrong += name + "it leaves the window";
                    if (hidden.width() * hidden.height() > spot.width() * spot.height() / 4)
                        wrong += name + "the card hides it";
                }
                learner_->pressKey(Qt::Key_Return);
            }
            QTRY_VERIFY2(!learner_->find("tour-card"), qPrintable(section.id));
        }
    }
    QVERIFY2(wrong.isEmpty(), qPrintable(wrong.join('\n')));
}

/// The card stays in the window with its buttons, and the right thing is lit.
void TestTours::followsTextSize() {
    learner_->resize({960, 540});
    begin("words-list");
    for (int step = 1; step < 3; ++step) {
        learner_->pressKey(Qt::Key_Return);
        QTRY_VERIFY(state().index == step && !state().underWay);
    }
    for (const double size : {1.5, 3.0, 1.0}) {
        const QRectF before = state().spot;
        learner_->app->kit.appearance.setSystem({.reducedMotion = true, .textScale = size});
        QTRY_VERIFY(state().spot != before);
        learner_->window.grabWindow();
        QVERIFY(place("tour-spot").contains(state().spot.center()));
        QVERIFY(QRectF(0, 0, 960, 540).contains(place("tour-card")));
        for (const char *key : {"tour-title", "tour-skip", "tour-next"})
            QVERIFY2(place("tour-card").contains(place(key)), key);
    }
}

void TestTours::settingsShowLanguageOfLearner() {
    learner_->app->texts.setLocale(AppLocale::en);
    begin("listen");
    for (int step = 0; step < 2; ++step) {
        QVERIFY(learner_->sees("tour-card"));
        learner_->pressKey(Qt::Key_Return);
    }
    QVERIFY(learner_->sees("settings-language-row"));
    QCOMPARE(learner_->find("settings-language-row")->property("value"), "English");
}

void TestTours::stepsAreSaid() {
    const ScreenReader reader;
    begin("words-list");
    QStringList steps;
    for (int i = 0; i < 3; ++i) {
        QTRY_VERIFY(state().index == i && !state().underWay);
        steps += state().title + '\n' + state().body;
        QTRY_COMPARE(reader.announced, steps);
        learner_->pressKey(Qt::Key_Return);
    }
}

/// Neither mouse nor keyboard reach the pages of the tour.
void TestTours::blocksInputBelow() {
    begin("words-list");
    learner_->press("tour-next");
    QTRY_VERIFY(state().index == 1 && !state().underWay);
    const auto pressThing = [&] {
        QTest::mouseClick(&learner_->window, Qt::LeftButton, {}, state().spot.center().toPoint());
    };
    pressThing();
    for (int i = 0; i < 4; ++i) {
        learner_->pressKey(Qt::Key_Tab);
        QVERIFY(learner_->window.activeFocusItem()->objectName().startsWith("tour-"));
    }
    QTest::keyClick(&learner_->window, Qt::Key_Left, Qt::AltModifier);
    QTRY_COMPARE(state().index, 0);
    QVERIFY(!learner_->find("add-word-manual"));
    QCOMPARE(learner_->location(), "/settings/manual");
}

void TestTours::keepsPendingRatings() {
    server_.rows("update settings set exampleQuizRatio = 0, writingQuizRatio = 0");
    server_.injectFault({.method = "POST", .path = "/v1/study/review", .status = 503});
    learner_->app->router.go("/quiz");
    QVERIFY(learner_->sees("quiz-rate-good"));
    learner_->pressKey(Qt::Key_3);
    const auto waiting = [&] {
        return learner_->app->session->service<PendingReviewStore>().load();
    };
    QTRY_COMPARE(waiting().size(), 1);
    QTRY_VERIFY(!server_.requests("POST", "/v1/study/review").empty());
    const auto rating = waiting();

    begin("quiz");
    const size_t before = server_.requests().size();
    while (learner_->find("tour-card")) {
        learner_->pressKey(Qt::Key_Return);
        QTest::qWait(50);
    }
    QCOMPARE(server_.requests().size(), before);
    QCOMPARE(waiting(), rating);

    server_.clearFaults();
    learner_->start();
    QVERIFY(learner_->comesTo("/words"));
    learner_->app->router.go("/quiz");
    QTRY_VERIFY(waiting().isEmpty());
    QCOMPARE(server_
                 .rows("select * from reviews where reviewId = :id",
                     {{"id", rating.first().reviewId->toStdString()}})
                 .size(),
        size_t(1));
}

void TestTours::endsOnNavigation_data() {
    QTest::addColumn<std::function<void()>>("go");
    QTest::addColumn<QString>("arrives");
    QTest::newRow("Escape") << std::function<void()>([this] { learner_->pressKey(Qt::Key_Escape); })
                            << "/settings/manual";
    QTest::newRow("Escape on the way to another page") << std::function<void()>([this] {
        learner_->pressKey(Qt::Key_Return);
        QVERIFY(!learner_->find("tour-card"));
        learner_->pressKey(Qt::Key_Escape);
    }) << "/settings/manual";
    QTest::newRow("Stop") << std::function<void()>([this] { learner_->press("tour-skip"); })
                          << "/settings/manual";
    QTest::newRow("an address from outside") << std::function<void()>([this] {
        learner_->app->router.openExternal("/wordbooks").detach();
    }) << "/wordbooks";
    QTest::newRow("an ended session") << std::function<void()>([this] {
        server_.rows("delete from sessions");
        learner_->app->auth.loadSession().detach();
    }) << "/login";
}

void TestTours::endsOnNavigation() {
    QFETCH(std::function<void()>, go);
    QFETCH(QString, arrives);
    begin("add-word-text");
    go();
    QVERIFY(learner_->comesTo(arrives));
    QTRY_VERIFY(!learner_->find("tour-card"));
    QVERIFY(learner_->app->view()->isVisible());
    QVERIFY(learner_->app->view()->hasFocus());
}

/// A page that was created beside the QML engine of the tour would lose properties with it.
void TestTours::pageThatEndsItWorks() {
    begin("words-list");
    server_.rows("delete from sessions");
    learner_->app->auth.loadSession().detach();
    QVERIFY(learner_->comesTo("/login"));
    QTRY_VERIFY(!learner_->find("tour-card"));
    learner_->type("login-email-input", "a@b.c");
    learner_->type("login-password-input", "kotoba42");
    learner_->press("login-submit");
    QVERIFY(learner_->comesTo("/settings/manual"));
}

/// Pages outlive the session for a moment.
void TestTours::startsWhileSessionExpires() {
    learner_->app->router.go("/settings/manual");
    QVERIFY(learner_->sees("manual-section-words-list"));
    learner_->find("manual-section-words-list")->forceActiveFocus();
    connect(&learner_->app->auth, &AuthController::changed, &learner_->window, [&] {
        if (learner_->app->auth.userId().isEmpty()) learner_->pressKey(Qt::Key_Return);
    });
    server_.rows("delete from sessions");
    learner_->app->auth.loadSession().detach();
    QVERIFY(learner_->comesTo("/login"));
    QTRY_VERIFY(!learner_->find("tour-card"));
    QVERIFY(learner_->app->view()->isVisible());
}

/// Also without a focused control.
void TestTours::tabWorksAfterwards() {
    const auto reached = [&] {
        learner_->app->router.go("/settings/error-log");
        learner_->pressKey(Qt::Key_Tab);
        const bool found = learner_->find("quelta-header-back")->hasActiveFocus();
        learner_->app->router.go("/settings");
        return found;
    };
    QVERIFY(reached());
    begin("words-list");
    learner_->press("tour-skip");
    QTRY_VERIFY(!learner_->find("tour-card"));
    QVERIFY(reached());
}

void TestTours::windowCanBeClosed() {
    begin("quiz-settings");
    QVERIFY(learner_->window.close());
    learner_.reset();
}

QTEST_MAIN(TestTours)
#include "test_tours.moc"
