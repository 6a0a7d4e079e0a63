#include "common_texts.h"
#include "config/settings.h"
#include "data/local/pending_review_store.h"
#include "features/assistant/conversations/chat_session_store.h"
#include "full_disk.h"
#include "learner.h"
#include "result_of.h"
#include "session.h"

class TestFullDisk : public QObject {
    Q_OBJECT
private slots:
    void worksOnFullDisk();
    void asksBeforeLosingWork_data();
    void asksBeforeLosingWork();
    void promisesNothingForUnstoredRating();
};

void TestFullDisk::worksOnFullDisk() {
    DevServer server;
    server.addAccount("minji@example.com", "kotoba42");
    const FullDisk full;
    Learner learner(server);
    QVERIFY(learner.reads("notice", "디스크에 저장할 수 없어서"));
    QVERIFY(learner.comeIn("minji@example.com", "kotoba42"));
    learner.app->settings->language.set(AppLocale::en).detach();
    QTRY_COMPARE(learner.app->texts.currentLocale(), AppLocale::en);

    // a tour stores nothing that could be lost
    learner.app->kit.notices.dismiss();
    QTRY_VERIFY(!learner.find("notice"));
    learner.app->router.go("/settings/manual");
    learner.press("manual-section-words-list");
    QVERIFY(learner.sees("tour-card"));
    QTest::qWait(300);
    QVERIFY(!learner.find("notice"));
}

void TestFullDisk::asksBeforeLosingWork_data() {
    using Work = std::function<void(Session &)>;
    QTest::addColumn<Work>("work");
    QTest::newRow("a rating") << Work([](Session &session) {
        session.service<PendingReviewStore>().hold(RecordReviewRequest{.wordId = "猫"});
    });
    QTest::newRow("a question to the assistant") << Work([](Session &session) {
        session.service<ChatSessionStore>().saveDraft(tabDraftKey, {.text = "Why?"});
    });
}

void TestFullDisk::asksBeforeLosingWork() {
    QFETCH(std::function<void(Session &)>, work);
    DevServer server;
    server.addAccount("minji@example.com", "kotoba42");
    Learner learner(server);
    QVERIFY(learner.comeIn("minji@example.com", "kotoba42"));
    std::optional<FullDisk> full(std::in_place);
    work(*learner.app->session);
    QTRY_VERIFY(learner.app->platform.preferences->isUnwritten(""));
    QTest::ignoreMessage(QtWarningMsg, "This plugin does not support raise()");
    QVERIFY(!learner.window.close());
    QVERIFY(learner.sees("quelta-confirm-accept"));
    learner.press("quelta-confirm-cancel");

    full.reset();
    Preferences &preferences = *learner.app->platform.preferences;
    QVERIFY(preferences.retry.isActive());
    preferences.retry.start(0);
    QTRY_VERIFY(!preferences.isUnwritten(""));
    QVERIFY(learner.window.close());
}

void TestFullDisk::promisesNothingForUnstoredRating() {
    DevServer server;
    server.addAccount("minji@example.com", "kotoba42");
    server.rows("update settings set exampleQuizRatio = 0, writingQuizRatio = 0");
    Learner learner(server);
    QVERIFY(learner.comeIn("minji@example.com", "kotoba42"));
    learner.app->router.go("/quiz");
    QVERIFY(learner.sees("quiz-rate-easy"));
    server.injectFault({.path = "/v1/study/review", .drop = dev::Fault::BeforeWork});
    const FullDisk full;
    learner.press("quiz-rate-easy");
    QVERIFY(learner.reads("quiz-word-save-error", CommonTexts(learner.app->texts).nothingStored()));
}

QTEST_MAIN(TestFullDisk)
#include "test_full_disk.moc"
