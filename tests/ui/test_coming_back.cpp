#include "assistive_technology.h"
#include "auth_texts.h"
#include "common_texts.h"
#include "data/local/pending_review_store.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/ai/keys/byok_key_storage.h"
#include "learner.h"
#include "result_of.h"
#include "ui/assistant/assistant_access.h"
#include "ui/reports/report_sheets.h"

using namespace std::chrono_literals;

/// The session expires in various situations.
class TestComingBack : public QObject {
    Q_OBJECT
private slots:
    void init();
    void restoresForm();
    void refusalOfCaptivePortalIsNotFinal_data();
    void refusalOfCaptivePortalIsNotFinal();
    void continuesActions();
    void nextLearnerSeesNoOldData();
    void signOutClearsEverything();
    void signOutSendsWhatWaits_data();
    void signOutSendsWhatWaits();
    void programCanQuitWhileExpired();
    void closingConfirmsStashedPages();
    void fileDialogIsStashedWithPage();
    void keyCheckedWhileExpiredClosesSheet();

private:
    void expire() {
        server_->rows("delete from sessions");
        learner_->app->auth.loadSession().detach();
        QVERIFY(learner_->comesTo("/login"));
    }
    void writeWord() {
        learner_->app->router.push("/words/create?q=" + QUrl::toPercentEncoding("珈琲"));
        learner_->press("word-search-result-0");
        learner_->type("word-form-notes-input", "a long note");
    }
    std::vector<dev::Json> words(const char *email) {
        return server_->rows(
            "select term, notes from words where userId = (select id from accounts where email = "
            ":email) order by term",
            {{"email", email}});
    }

    std::unique_ptr<DevServer> server_;
    std::unique_ptr<Learner> learner_;
};

void TestComingBack::init() {
    failOnWarnings();
    learner_.reset();
    server_ = std::make_unique<DevServer>();
    for (const char *email : {"a@b.c", "other@b.c"}) {
        server_->addAccount(email, "kotoba42", 0);
        server_->rows(
            "delete from words where userId = (select id from accounts where email = :email)",
            {{"email", email}});
    }
    learner_ = std::make_unique<Learner>(*server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
}

void TestComingBack::restoresForm() {
    writeWord();
    learner_->app->reports->showFeedbackSheet().detach();
    learner_->type("feedback-sheet-input", "a letter");
    const ScreenReader reader;
    expire();
    QVERIFY(!learner_->find("word-form-notes-input"));
    const QString reason = AuthTexts(learner_->app->texts).sessionEnded();
    QVERIFY(learner_->reads("login-reason", reason));
    QTRY_VERIFY(reader.announced.contains(reason));
    Learner::tryToSignIn(*learner_->app, "a@b.c", "kotoba42").detach();
    QVERIFY(learner_->comesTo("/words/create"));
    QCOMPARE(learner_->textOf("feedback-sheet-input"), "a letter");
    learner_->press("feedback-sheet-cancel");
    learner_->press("word-form-submit");
    QVERIFY(learner_->comesTo("/words"));
    QCOMPARE(
        words("a@b.c"), std::vector<dev::Json>({{{"term", "珈琲"}, {"notes", "a long note"}}}));
}

void TestComingBack::refusalOfCaptivePortalIsNotFinal_data() {
    QTest::addColumn<bool>("locked");
    QTest::addColumn<bool>("signingIn");
    QTest::newRow("the learner waits") << false << false;
    QTest::newRow("the learner waits, and the keychain is locked") << true << false;
    QTest::newRow("the learner tries to sign in") << false << true;
}

void TestComingBack::refusalOfCaptivePortalIsNotFinal() {
    QFETCH(bool, locked);
    QFETCH(bool, signingIn);
    if (locked) {
        learner_->locked = true;
        learner_->start();
        QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    }
    writeWord();
    server_->injectFault({.status = 401, .body = "{}"});
    learner_->press("word-form-submit");
    QVERIFY(learner_->comesTo("/login"));
    QVERIFY(learner_->reads("login-reason", AuthTexts(learner_->app->texts).stillSignedIn()));
    if (signingIn) {
        learner_->type("login-email-input", "a@b.c");
        learner_->type("login-password-input", "kotoba42");
        learner_->press("login-submit");
        QVERIFY(learner_->reads("notice", CommonTexts(learner_->app->texts).offline()));
    }
    server_->clearFaults();
    if (signingIn) {
        QTRY_VERIFY(learner_->find("login-resume"));
        QVERIFY(!learner_->find("login-reason"));
        learner_->press("login-resume");
    }
    QVERIFY(learner_->comesTo("/words"));  // without a sign-in
    QCOMPARE(
        words("a@b.c"), std::vector<dev::Json>({{{"term", "珈琲"}, {"notes", "a long note"}}}));
}

void TestComingBack::continuesActions() {
    learner_->app->router.go("/words/scan-text", "本を読む。珈琲を飲む。");
    learner_->press("scan-select-all");
    server_->injectFault({.method = "POST", .path = "/v1/words", .delay = 200ms});
    learner_->press("scan-add-button");
    QTRY_COMPARE(words("a@b.c").size(), 1u);
    server_->rows("delete from sessions");
    QVERIFY(learner_->comesTo("/login"));
    QCOMPARE(words("a@b.c").size(), 1u);
    Learner::tryToSignIn(*learner_->app, "a@b.c", "kotoba42").detach();
    QVERIFY(learner_->sees("scan-summary"));
    QCOMPARE(words("a@b.c").size(), 4u);
}

void TestComingBack::nextLearnerSeesNoOldData() {
    writeWord();
    server_->rows("delete from sessions");
    learner_->press("word-form-submit");
    QVERIFY(learner_->comesTo("/login"));
    QVERIFY(learner_->comeIn("other@b.c", "kotoba42"));
    QTest::qWait(300);
    QCOMPARE(learner_->location(), "/words");
    QVERIFY(words("a@b.c").empty() && words("other@b.c").empty());
}

void TestComingBack::signOutClearsEverything() {
    writeWord();
    learner_->app->auth.signOut().detach();
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    QVERIFY(!learner_->find("word-form-notes-input"));
}

void TestComingBack::signOutSendsWhatWaits_data() {
    QTest::addColumn<std::string>("refused");
    QTest::newRow("the server responds again") << std::string();
    QTest::newRow("it refuses the words") << std::string("/v1/words");
    QTest::newRow("it refuses the ratings") << std::string("/v1/study/review");
}

/// New words and ratings of an earlier run. The learner may never come back to this computer.
void TestComingBack::signOutSendsWhatWaits() {
    QFETCH(const std::string, refused);
    server_->injectFault({.method = "POST", .path = "/v1/words", .status = 503});
    server_->injectFault({.method = "POST", .path = "/v1/study/review", .status = 503});
    learner_->app->router.go("/words/scan-text", "珈琲を飲む。");
    for (const char *key : {"scan-select-all", "scan-add-button"}) learner_->press(key);
    QVERIFY(learner_->sees("scan-summary"));
    auto &outbox = learner_->app->session->service<PendingReviewStore>();
    outbox.hold(RecordReviewRequest{
        .quality = 3, .reviewId = "r", .studyDate = "2026-12-01", .wordId = "w"});
    outbox.release();
    server_->clearFaults();
    if (!refused.empty()) server_->injectFault({.method = "POST", .path = refused, .status = 503});
    resultOf(learner_->app->auth.signOut());
    QCOMPARE(words("a@b.c").size(), refused == "/v1/words" ? 0u : 2u);
    const QString warning = CommonTexts(learner_->app->texts).sentNextTime();
    QCOMPARE(learner_->app->kit.notices.text() == warning, !refused.empty());
    QVERIFY(!server_->requests("POST", "/v1/study/review").empty());
}

void TestComingBack::programCanQuitWhileExpired() {
    writeWord();
    server_->rows("delete from sessions");
    learner_->press("word-form-submit");
    QVERIFY(learner_->comesTo("/login"));
    learner_.reset();
    QVERIFY(words("a@b.c").empty());
}

void TestComingBack::closingConfirmsStashedPages() {
    writeWord();
    for (int question = 0; question < 2; ++question)
        QTest::ignoreMessage(QtWarningMsg, "This plugin does not support raise()");
    expire();
    QVERIFY(!learner_->window.close());
    learner_->press("quelta-confirm-cancel");
    Learner::tryToSignIn(*learner_->app, "a@b.c", "kotoba42").detach();
    QVERIFY(learner_->comesTo("/words/create"));
    QCOMPARE(learner_->textOf("word-form-notes-input"), "a long note");
    expire();
    QVERIFY(!learner_->window.close());
    learner_->press("quelta-confirm-accept");
    QTRY_VERIFY(!learner_->window.isVisible());
}

/// Without a portal, Qt's dialog is used.
void TestComingBack::fileDialogIsStashedWithPage() {
    qputenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere");
    learner_->app->router.push("/settings/profile");
    learner_->press("profile-avatar");
    QVERIFY(learner_->sees("fileDialogListView"));
    expire();
    QTRY_VERIFY(!learner_->find("fileDialogListView"));
    QTRY_VERIFY(learner_->window.activeFocusItem()->inherits("QQuickTextInput"));
    Learner::tryToSignIn(*learner_->app, "a@b.c", "kotoba42").detach();
    QVERIFY(learner_->sees("fileDialogListView"));
    learner_->pressKey(Qt::Key_Escape);
    QTRY_VERIFY(learner_->find("profile-avatar")->hasActiveFocus());
    QCOMPARE(learner_->location(), "/settings/profile");
}

void TestComingBack::keyCheckedWhileExpiredClosesSheet() {
    Session &session = *learner_->app->session;
    auto &settings = session.service<AiChatSettings>();
    resultOf(settings.enableAi());
    resultOf(settings.acceptModelConsent(settings.selectedModel()));
    session.service<AssistantAccess>().runAiSetupFlow().detach();
    learner_->type("openai-key-input", "sk-0123456789");
    server_->injectFault({.method = "POST", .path = "/openai/v1/responses", .delay = 1500ms});
    learner_->press("openai-key-submit");
    expire();
    learner_->app->router.push("/forgot-password");
    QTRY_COMPARE(
        session.service<ByokKeyStorage>().stored(AiProvider::openai).state, StoredKey::There);
    QTest::qWait(50);
    QCOMPARE(learner_->location(), "/forgot-password");
    Learner::tryToSignIn(*learner_->app, "a@b.c", "kotoba42").detach();
    QVERIFY(learner_->comesTo("/words"));
    QTRY_VERIFY(!learner_->find("openai-key-input"));
}

QTEST_MAIN(TestComingBack)
#include "test_coming_back.moc"
