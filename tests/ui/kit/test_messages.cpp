#include "assistive_technology.h"
#include "dialogs.h"
#include "learner.h"
#include "result_of.h"

/// Dialogs and notices above a real page.
class TestMessages : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init() { failOnWarnings(); }
    void returnsConfirmation_data();
    void returnsConfirmation();
    void dialogTrapsFocus();
    void returnsText_data();
    void returnsText();
    void latestNoticeStaysFullTime();
    void warningIsNotReplacedAtOnce();
    void noticeSurvivesItsPage();
    void noticeBlocksPressesBelow();
    void saysNothingOldAfterTour();
    void cleanupTestCase() { learner.reset(); }

private:
    DevServer server;
    std::unique_ptr<Learner> learner;
};

using Doing = std::function<void(Learner &)>;

/// Waits until the dialog is displayed.
static void look(Learner &learner) {
    QVERIFY(QSignalSpy(&learner.window, &QQuickWindow::frameSwapped).wait());
}

void TestMessages::initTestCase() {
    learner = std::make_unique<Learner>(server);
    QVERIFY(learner->comesTo("/login"));
}

void TestMessages::returnsConfirmation_data() {
    QTest::addColumn<bool>("calm");
    QTest::addColumn<Doing>("doing");
    QTest::addColumn<bool>("answer");
    const auto row = [](const char *name, bool calm, Doing doing, bool answer) {
        QTest::newRow(name) << calm << doing << answer;
    };
    row("yes", false, [](auto &learner) { learner.press("quelta-confirm-accept"); }, true);
    row("no", false, [](auto &learner) { learner.press("quelta-confirm-cancel"); }, false);
    row("Escape", false, [](auto &learner) { learner.pressKey(Qt::Key_Escape); }, false);
    row(
        "a press beside it", false,
        [](auto &learner) { QTest::mouseClick(&learner.window, Qt::LeftButton, {}, {20, 20}); },
        false);
    row(
        "the other button within it leaves it open", false,
        [](auto &learner) {
            QTest::mouseClick(&learner.window, Qt::RightButton, {}, {560, 360});
            learner.press("quelta-confirm-accept");
        },
        true);
    row("Return means yes", true, [](auto &learner) { learner.pressKey(Qt::Key_Return); }, true);
    row(
        "but never when something may be lost", false,
        [](auto &learner) { learner.pressKey(Qt::Key_Return); }, false);
}

void TestMessages::returnsConfirmation() {
    QFETCH(bool, calm);
    QFETCH(Doing, doing);
    const Task<bool> answer = confirm(learner->app->router,
        {.title = "Delete", .message = "Really?", .confirmLabel = "Yes", .calm = calm});
    look(*learner);
    doing(*learner);
    QTRY_VERIFY(answer.settled());
    QTEST(resultOf(answer), "answer");
    QTRY_VERIFY(!learner->find("quelta-confirm-cancel"));
}

void TestMessages::dialogTrapsFocus() {
    learner->press("login-email-input");
    const Task<bool> answer = confirm(
        learner->app->router, {.title = "Leave", .message = "Really?", .confirmLabel = "Yes"});
    for (int i = 0; i < 3; ++i) {
        learner->pressKey(Qt::Key_Tab);
        QVERIFY(QStringList({"quelta-confirm-cancel", "quelta-confirm-accept"})
                .contains(learner->window.activeFocusItem()->objectName()));
    }
    learner->pressKey(Qt::Key_Escape);
    QTRY_COMPARE(learner->window.activeFocusItem()->objectName(), "login-email-input");
}

void TestMessages::returnsText_data() {
    QTest::addColumn<Doing>("doing");
    QTest::addColumn<std::optional<QString>>("answer");
    const auto typing = [](const QString &text) {
        return [=](Learner &learner) {
            learner.type(text);
            learner.press("save");
            learner.pressKey(Qt::Key_Return);
            learner.pressKey(Qt::Key_Escape);  // no effect if the dialog is already closed
        };
    };
    const auto row = [](const char *name, Doing doing, std::optional<QString> answer) {
        QTest::newRow(name) << doing << answer;
    };
    row("as it stands", [](auto &learner) { learner.press("save"); }, "old name");
    row("typing replaces it", typing("new"), "new");
    row("white space around it goes", typing("  a b "), "a b");
    row("white space alone is no answer", typing("   "), std::nullopt);
    row("cancelled", [](auto &learner) { learner.press("quelta-prompt-cancel"); }, std::nullopt);
}

void TestMessages::returnsText() {
    QFETCH(Doing, doing);
    QFETCH(std::optional<QString>, answer);
    const auto given = prompt(learner->app->router,
        {.title = "Rename",
            .initialValue = "old name",
            .confirmLabel = "Save",
            .confirmKey = "save",
            .fieldKey = "name"});
    look(*learner);
    doing(*learner);
    QTRY_VERIFY(given.settled());
    QVERIFY(resultOf(given) == answer);
    QTRY_VERIFY(!learner->find("save"));
}

void TestMessages::latestNoticeStaysFullTime() {
    Notices &notices = learner->app->kit.notices;
    notices.show("first");
    QTest::qWait(1000);
    notices.show("second", Notices::Warning);
    QElapsedTimer time;
    time.start();
    QCOMPARE(learner->textOf("notice"), "second");
    QTRY_VERIFY(!learner->find("notice"));
    QVERIFY2(time.elapsed() > 2900, qPrintable(QString::number(time.elapsed())));
}

void TestMessages::warningIsNotReplacedAtOnce() {
    Notices &notices = learner->app->kit.notices;
    notices.show("The disk is full", Notices::Warning);
    notices.show("Saved");
    QCOMPARE(learner->textOf("notice"), "The disk is full");
    learner->press("notice");
    QCOMPARE(learner->textOf("notice"), "Saved");
    QTRY_VERIFY(!learner->find("notice"));
}

void TestMessages::noticeSurvivesItsPage() {
    learner->app->kit.notices.show("saved");
    learner->press("login-goto-signup");
    QVERIFY(learner->comesTo("/signup"));
    QCOMPARE(learner->textOf("notice"), "saved");
    learner->press("notice");
    QVERIFY(!learner->find("notice"));
}

void TestMessages::noticeBlocksPressesBelow() {
    learner->app->router.go("/login");
    learner->press("login-email-input");
    const QQuickItem *below = learner->find("login-email-input");
    learner->app->kit.notices.show(QString("a long story\n").repeated(60));  // covers the page
    learner->window.grabWindow();
    const QPoint link = learner->find("login-goto-signup")->mapToScene({10, 10}).toPoint();
    QVERIFY(learner->find("notice")->contains(learner->find("notice")->mapFromScene(link)));
    QTest::mouseClick(&learner->window, Qt::LeftButton, {}, link);
    QVERIFY(!learner->find("notice"));
    QCOMPARE(learner->location(), "/login");
    QVERIFY(below->hasActiveFocus());
}

/// A tour hides the window's content. What happens meanwhile is said afterwards.
void TestMessages::saysNothingOldAfterTour() {
    const ScreenReader reader;
    const Notices &notices = learner->app->kit.notices;
    const auto tell = [&](const char *text) { const_cast<Notices &>(notices).tell(text); };
    tell("Mastered");
    QTRY_COMPARE(reader.announced, QStringList("Mastered"));
    learner->app->view()->setVisible(false);
    learner->app->view()->setVisible(true);
    QTest::qWait(50);
    QCOMPARE(reader.announced.count("Mastered"), 1);
    learner->app->view()->setVisible(false);
    tell("Downloaded");
    learner->app->view()->setVisible(true);
    QTRY_VERIFY(reader.announced.contains("Downloaded"));
}

QTEST_MAIN(TestMessages)
#include "test_messages.moc"
