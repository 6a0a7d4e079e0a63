#include "assistive_technology.h"
#include "features/listen/listen_session.h"
#include "learner.h"
#include "native/desktop.h"

class TestListenPage : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init() { learner_->app->router.go("/words"); }
    void saysWhatTheButtonDoesNow();
    void arrowKeysLeadToOtherWords();
    void anotherSessionPausesTheFirst();
    void endsWithItsPage();
    void pausesUntilNextSignIn();
    void cleanupTestCase() { learner_.reset(); }

private:
    ListenSession *listen(const QString &location);
    bool hasMediaPlayer() const { return desktop_.has("org.mpris.MediaPlayer2.quelta"); }

    Desktop desktop_;
    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestListenPage::initTestCase() { learner_ = std::make_unique<Learner>(server_, Demo); }

ListenSession *TestListenPage::listen(const QString &location) {
    Router &router = learner_->app->router;
    QSignalSpy opened(&router, &Router::opened);
    router.push(location, QVariant::fromValue(ListenReplay{{{{.term = "一"}, {}}}}));
    return qobject_cast<ListenSession *>(opened.takeFirst()[0].value<QObject *>());
}

/// The button keeps the focus, so that screen readers wouldn't say its new name.
void TestListenPage::saysWhatTheButtonDoesNow() {
    const ListenSession &session = *listen("/words/listen");
    QTRY_VERIFY(session.state().playing);
    QVERIFY(learner_->find("listen-play-pause")->hasActiveFocus());
    const ScreenReader reader;
    learner_->pressKey(Qt::Key_Space);
    QVERIFY(!session.state().playing);
    QTRY_COMPARE(
        reader.announced.value(reader.announced.size() - 1), learner_->textOf("listen-play-pause"));
}

void TestListenPage::arrowKeysLeadToOtherWords() {
    const ListenSession &session = *listen("/words/listen");
    QVERIFY(learner_->sees("listen-play-pause"));
    for (const Qt::Key key : {Qt::Key_Right, Qt::Key_Space}) learner_->pressKey(key);
    QCOMPARE(session.state().position(), 2);
}

void TestListenPage::anotherSessionPausesTheFirst() {
    ListenSession *const words = listen("/words/listen");
    QTRY_VERIFY(words->state().playing);
    words->skipNext();
    ListenSession *const quiz = listen("/quiz/listen");
    QTRY_VERIFY(quiz->state().playing);
    QVERIFY(!words->state().playing && !words->state().completed);

    learner_->app->router.pop();
    learner_->press("listen-play-pause");
    QVERIFY(words->state().playing);
    QCOMPARE(words->state().position(), 2);
}

void TestListenPage::endsWithItsPage() {
    const QPointer session = listen("/words/listen");
    QTRY_VERIFY(session->state().playing);
    learner_->app->router.selectTab(0);
    QTRY_VERIFY(!session);
}

void TestListenPage::pausesUntilNextSignIn() {
    const QPointer session = listen("/words/listen");
    QTRY_VERIFY(hasMediaPlayer());
    server_.rows("delete from sessions");
    learner_->app->auth.loadSession().detach();
    QVERIFY(learner_->comesTo("/login"));
    QTRY_VERIFY(!hasMediaPlayer());  // its "play" would be heard by anybody
    QVERIFY(!session->state().playing);

    Learner::tryToSignIn(*learner_->app, "demo@example.com", "kotoba42").detach();
    QVERIFY(learner_->comesTo("/words/listen"));
    learner_->press("listen-play-pause");
    QVERIFY(session->state().playing);
    QTRY_VERIFY(hasMediaPlayer());
}

QTEST_MAIN(TestListenPage)
#include "test_listen_page.moc"
