#include "auth_texts.h"
#include "data/local/remembered_email.h"
#include "features/ai/keys/byok_key_storage.h"
#include "features/quiz/quiz_session.h"
#include "learner.h"
#include "result_of.h"
#include "session.h"
#include "settings_texts.h"

using namespace std::chrono_literals;

/// Resetting the progress and deleting the account.
class TestDangerZone : public QObject {
    Q_OBJECT
private slots:
    void init();
    void resetDiscardsUnsentRatings();
    void resetDiscardsRatingsInFlight_data();
    void resetDiscardsRatingsInFlight();
    void unansweredResetMayBeDone_data();
    void unansweredResetMayBeDone();
    void quickClicksConfirmNothing();
    void failureDeletesNothing_data();
    void failureDeletesNothing();
    void deletesAllLocalData_data();
    void deletesAllLocalData();
    void deletesWhatWasDeletedElsewhere_data();
    void deletesWhatWasDeletedElsewhere();
    void interruptedDeletionIsCompleted_data();
    void interruptedDeletionIsCompleted();
    void deletesNothingWhenOnlyTheSessionEnds_data();
    void deletesNothingWhenOnlyTheSessionEnds();
    void deletesNobodyElse_data();
    void deletesNobodyElse();

private:
    int count(const std::string &table) {
        return server_.rows("select count(*) as n from " + table +
            " join accounts a on a.id = userId where email = 'a@b.c'")[0]["n"];
    }
    void open(const QString &action) {
        learner_->app->router.go("/settings/danger-zone");
        learner_->press(action);
    }
    QStringList kept(const QString &word) const {
        return learner_->app->platform.preferences->keys("").filter(word);
    }
    /// The quiz, whose page isn't open.
    QuizSession &quiz() const {
        auto &quiz = learner_->app->session->service<QuizSession>();
        quiz.loadIfStale();
        return quiz;
    }
    /// Rates a word without a connection.
    void rateOffline() {
        QTRY_COMPARE(quiz().status(), ViewModel::Ready);
        server_.injectFault({.method = "POST", .path = "/v1/study/review", .status = 503});
        quiz().selectWordRating(QuizRating::Good);
        QTRY_COMPARE(quiz().state().wordReviewSaveState, WordReviewSaveState::Failed);
        server_.clearFaults();
        QCOMPARE(kept("pending_reviews").size(), 1);
    }

    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestDangerZone::init() {
    server_.clearFaults();
    server_.rows("delete from accounts where email like '%@b.c'");
    server_.addAccount("a@b.c", "kotoba42");
    server_.rows("update settings set sessionSize = 6, exampleQuizRatio = 0");
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
}

void TestDangerZone::resetDiscardsUnsentRatings() {
    rateOffline();
    const int words = count("words");
    const int number = quiz().state().sessionNumber;
    open("settings-reset-button");
    learner_->press("settings-reset-confirm");
    QVERIFY(learner_->reads("notice", SettingsTexts(learner_->app->texts).resetSuccess()));
    QTRY_VERIFY(quiz().status() == ViewModel::Ready && quiz().state().sessionNumber > number);
    QCOMPARE(kept("pending_reviews"), QStringList());
    QCOMPARE(count("reviews"), 0);
    QCOMPARE(count("progress"), 0);
    QCOMPARE(count("words"), words);
}

void TestDangerZone::resetDiscardsRatingsInFlight_data() {
    QTest::addColumn<bool>("before");
    QTest::newRow("rated before") << true;
    QTest::newRow("rated meanwhile") << false;
}

void TestDangerZone::resetDiscardsRatingsInFlight() {
    QFETCH(bool, before);
    QTRY_COMPARE(quiz().status(), ViewModel::Ready);
    server_.injectFault({.path = "/v1/study/review", .delay = std::chrono::milliseconds(700)});
    server_.injectFault({.path = "/v1/study/reset", .delay = std::chrono::milliseconds(300)});
    if (before) quiz().selectWordRating(QuizRating::Good);
    open("settings-reset-button");
    learner_->press("settings-reset-confirm");
    QTRY_VERIFY(learner_->find("settings-reset-button")->property("busy").toBool());
    if (!before) quiz().selectWordRating(QuizRating::Good);
    QVERIFY(learner_->reads("notice", SettingsTexts(learner_->app->texts).resetSuccess()));
    QTest::qWait(700);
    QCOMPARE(count("reviews"), 0);
    QCOMPARE(kept("pending_reviews"), QStringList());
    QTRY_VERIFY(quiz().status() == ViewModel::Ready && !quiz().isBeingReplaced() &&
        !quiz().state().currentRating());
}

void TestDangerZone::unansweredResetMayBeDone_data() {
    QTest::addColumn<bool>("isDone");
    QTest::newRow("done") << true;
    QTest::newRow("not done") << false;
}

/// If it isn't, the unsent rating still counts.
void TestDangerZone::unansweredResetMayBeDone() {
    QFETCH(bool, isDone);
    quiz().clock = [earlier = momentNow() - 10min] { return earlier; };
    rateOffline();
    const int rated = count("reviews");
    const int number = quiz().state().sessionNumber;
    server_.injectFault({.path = "/v1/study/reset",
        .drop = isDone ? dev::Fault::AfterWork : dev::Fault::BeforeWork});
    open("settings-reset-button");
    learner_->press("settings-reset-confirm");
    const SettingsTexts texts(learner_->app->texts);
    QVERIFY(learner_->reads("notice", texts.resetUnanswered()));
    QTRY_VERIFY(quiz().status() == ViewModel::Ready && quiz().state().sessionNumber > number);
    QTRY_COMPARE(kept("pending_reviews"), QStringList());
    QCOMPARE(count("reviews"), isDone ? 0 : rated + 1);
    server_.clearFaults();
    learner_->press("settings-reset-button");
    learner_->press("settings-reset-confirm");
    QVERIFY(learner_->reads("notice", texts.resetSuccess()));
}

/// On a small screen, the dialog opens with its button under the pointer.
void TestDangerZone::quickClicksConfirmNothing() {
    learner_->app->texts.setLocale(AppLocale::en);
    learner_->resize({960, 560});
    learner_->app->router.go("/settings/danger-zone");
    QVERIFY(learner_->sees("danger-delete-account-button"));
    learner_->window.grabWindow();
    const QQuickItem *row = learner_->find("danger-delete-account-button");
    const QPoint place = row->mapToScene({row->width() * 0.6, row->height() / 2}).toPoint();
    for (int i = 0; i < 3; ++i) {
        QTest::mouseClick(&learner_->window, Qt::LeftButton, {}, place);
        QTest::lastMouseTimestamp -= QTest::mouseDoubleClickInterval - 130;
        QTest::qWait(130);
    }
    QVERIFY(learner_->sees("danger-delete-account-confirm"));
    const QQuickItem *confirm = learner_->find("danger-delete-account-confirm");
    QVERIFY(confirm->contains(confirm->mapFromScene(place)));
}

void TestDangerZone::failureDeletesNothing_data() {
    QTest::addColumn<QString>("action");
    QTest::addColumn<QString>("agreement");
    QTest::addColumn<int>("status");
    QTest::newRow("reset: no connection")
        << "settings-reset-button" << "settings-reset-confirm" << 0;
    const auto add = [](const char *name, const QString &action, const QString &agreement) {
        QTest::addRow("%s: error", name) << action << agreement << 503;
        QTest::addRow("%s: page of a proxy", name) << action << agreement << 200;
    };
    add("reset", "settings-reset-button", "settings-reset-confirm");
    add("account", "danger-delete-account-button", "danger-delete-account-confirm");
}

void TestDangerZone::failureDeletesNothing() {
    QFETCH(QString, action);
    QFETCH(QString, agreement);
    QFETCH(int, status);
    rateOffline();
    open(action);
    learner_->press("quelta-confirm-cancel");
    if (!status) server_.injectFault({.drop = dev::Fault::BeforeWork});
    else
        server_.injectFault({.path = action.contains("reset") ? "/v1/study/reset" : "/v1/account",
            .status = status,
            .body = "<html>Back soon</html>",
            .times = 1});
    learner_->press(action);
    learner_->press(agreement);
    const SettingsTexts texts(learner_->app->texts);
    QVERIFY(learner_->reads(
        "notice", action.contains("reset") ? texts.resetFailed() : texts.deleteAccountFailed()));
    QCOMPARE(learner_->location(), "/settings/danger-zone");
    QVERIFY(learner_->find(action)->isEnabled());
    QCOMPARE(kept("pending_reviews").size(), 1);
    QVERIFY(count("progress") > 0);
}

void TestDangerZone::deletesAllLocalData_data() {
    QTest::addColumn<dev::Fault::Drop>("drop");
    QTest::newRow("told") << dev::Fault::No;
    QTest::newRow("the answer gets lost") << dev::Fault::AfterWork;
}

void TestDangerZone::deletesAllLocalData() {
    QFETCH(dev::Fault::Drop, drop);
    const QString id = learner_->app->auth.userId();
    learner_->app->session->service<ByokKeyStorage>()
        .write(AiProvider::claude, "sk-ant-abcd1234")
        .detach();
    learner_->app->rememberedEmail.save("a@b.c").detach();
    const QDir games(learner_->folder() + "/game-ocr/local/" +
        id.toUtf8().toBase64(QByteArray::Base64UrlEncoding));
    QVERIFY(games.mkpath("history"));
    rateOffline();
    QVERIFY(!kept(id).isEmpty());
    if (drop) server_.injectFault({.method = "DELETE", .path = "/v1/account", .drop = drop});
    open("danger-delete-account-button");
    learner_->press("danger-delete-account-confirm");
    QVERIFY(learner_->comesTo("/login"));
    QVERIFY(learner_->reads("login-reason", AuthTexts(learner_->app->texts).accountDeleted()));
    QCOMPARE(count("settings"), 0);
    QTRY_COMPARE(kept(id), QStringList());
    QTRY_VERIFY(!games.exists());
    QVERIFY(!learner_->find("notice"));
    QCOMPARE(learner_->textOf("login-email-input"), "");
    for (const QString &secret : learner_->secrets.values) QCOMPARE(secret, QString());

    server_.addAccount("next@b.c", "kotoba42");
    QVERIFY(learner_->comeIn("next@b.c", "kotoba42"));
    QVERIFY(!quiz().state().currentRating());
}

void TestDangerZone::deletesWhatWasDeletedElsewhere_data() {
    QTest::addColumn<bool>("open");
    QTest::addColumn<int>("days");
    QTest::newRow("while Quelta is open") << true << 0;
    QTest::newRow("while Quelta is closed") << false << 0;
    QTest::newRow("while Quelta is closed for a month") << false << 31;
}

void TestDangerZone::deletesWhatWasDeletedElsewhere() {
    QFETCH(bool, open);
    QFETCH(int, days);
    const QString id = learner_->app->auth.userId();
    learner_->app->session->service<ByokKeyStorage>()
        .write(AiProvider::claude, "sk-ant-abcd1234")
        .detach();
    learner_->app->rememberedEmail.save("a@b.c").detach();
    rateOffline();
    server_.rows("delete from accounts where email = 'a@b.c'");
    server_.forward(24h * days);
    if (open) learner_->app->auth.loadSession().detach();
    else learner_->start();
    QVERIFY(learner_->comesTo("/login"));
    QVERIFY(learner_->reads("login-reason", AuthTexts(learner_->app->texts).accountDeleted()));
    QCOMPARE(learner_->textOf("login-email-input"), "");
    QTRY_COMPARE(kept(id) + kept("account_removal") + kept("latest_learner"), QStringList());
    for (const QString &secret : learner_->secrets.values) QCOMPARE(secret, QString());
}

void TestDangerZone::interruptedDeletionIsCompleted_data() {
    QTest::addColumn<dev::Fault::Drop>("drop");
    QTest::newRow("the account is deleted") << dev::Fault::AfterWork;
    QTest::newRow("the account still exists") << dev::Fault::BeforeWork;
}

/// The program is killed before it knows whether the account is deleted.
void TestDangerZone::interruptedDeletionIsCompleted() {
    QFETCH(dev::Fault::Drop, drop);
    const QString id = learner_->app->auth.userId();
    learner_->app->session->service<ByokKeyStorage>()
        .write(AiProvider::openai, "sk-abcd12345678")
        .detach();
    learner_->app->rememberedEmail.save("a@b.c").detach();
    rateOffline();
    server_.injectFault({.method = "DELETE", .path = "/v1/account", .delay = 500ms, .drop = drop});
    open("danger-delete-account-button");
    const size_t deletions = server_.requests("DELETE", "/v1/account").size();
    learner_->press("danger-delete-account-confirm");
    QTRY_VERIFY(server_.requests("DELETE", "/v1/account").size() > deletions);
    server_.injectFault({.path = "/v1/auth/me", .delay = 5s});
    const size_t asked = server_.requests("GET", "/v1/auth/me").size();
    QTRY_VERIFY(server_.requests("GET", "/v1/auth/me").size() > asked);
    server_.clearFaults();
    learner_->start();
    if (drop == dev::Fault::BeforeWork) {
        QVERIFY(learner_->comesTo("/words"));
        QVERIFY(!kept(id).isEmpty());
        return;
    }
    QVERIFY(learner_->comesTo("/login"));
    QVERIFY(learner_->reads("login-reason", AuthTexts(learner_->app->texts).accountDeleted()));
    QCOMPARE(learner_->textOf("login-email-input"), "");
    QTRY_COMPARE(kept(id) + kept("account_removal"), QStringList());
    for (const QString &secret : learner_->secrets.values) QCOMPARE(secret, QString());
}

void TestDangerZone::deletesNothingWhenOnlyTheSessionEnds_data() {
    QTest::addColumn<bool>("restarts");
    QTest::newRow("while Quelta is open") << false;
    QTest::newRow("while Quelta is closed") << true;
}

/// The server never gets the request to delete the account, and ends the session meanwhile.
void TestDangerZone::deletesNothingWhenOnlyTheSessionEnds() {
    QFETCH(bool, restarts);
    const QString id = learner_->app->auth.userId();
    rateOffline();
    open("danger-delete-account-button");
    server_.injectFault({.method = "DELETE", .delay = 500ms, .drop = dev::Fault::BeforeWork});
    const size_t deletions = server_.requests("DELETE", "/v1/account").size();
    learner_->press("danger-delete-account-confirm");
    QTRY_VERIFY(server_.requests("DELETE", "/v1/account").size() > deletions);
    server_.rows("delete from sessions");
    if (restarts) learner_->start();
    QVERIFY(learner_->comesTo("/login"));
    QVERIFY(learner_->reads("login-reason", AuthTexts(learner_->app->texts).sessionEnded()));
    QTest::qWait(300);
    QVERIFY(!kept("pending_reviews_v2:" + id).isEmpty());
}

void TestDangerZone::deletesNobodyElse_data() {
    QTest::addColumn<bool>("deletes");
    QTest::newRow("signed out before the deletion") << false;
    QTest::newRow("signed out during the deletion") << true;
}

/// The server is slow, and somebody else has signed in when it responds.
void TestDangerZone::deletesNobodyElse() {
    QFETCH(bool, deletes);
    server_.addAccount("next@b.c", "kotoba42");
    auto &preferences = *learner_->app->platform.preferences;
    const QString id = learner_->app->auth.userId();
    preferences.setText("draft:" + id, "mine").detach();
    open("danger-delete-account-button");
    const std::string path = deletes ? "/v1/account" : "/v1/auth/me";
    const auto deletions = [&] { return server_.requests("DELETE", "/v1/account").size(); };
    const auto asked = [&] { return deletions() + server_.requests("GET", path).size(); };
    const size_t before = asked(), deletionsBefore = deletions();
    server_.injectFault({.path = path, .delay = 3s, .status = deletes ? 204 : 0, .times = 1});
    learner_->press("danger-delete-account-confirm");
    QTRY_COMPARE(asked(), before + 1);
    resultOf(learner_->app->auth.signOut());
    QVERIFY(learner_->comeIn("next@b.c", "kotoba42"));
    const QString next = learner_->app->auth.userId();
    preferences.setText("draft:" + next, "mine").detach();

    if (deletes) QTRY_COMPARE(kept(id) + kept("account_removal"), QStringList());
    else QTest::qWait(3000);
    QCOMPARE(kept("draft:").size(), deletes ? 1 : 2);
    QCOMPARE(deletions(), deletionsBefore + deletes);
    QCOMPARE(learner_->app->auth.userId(), next);
}

QTEST_MAIN(TestDangerZone)
#include "test_danger_zone.moc"
