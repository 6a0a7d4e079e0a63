#include "common_texts.h"
#include "learner.h"

using namespace std::chrono_literals;

static const QString address = "/settings/extension-connect/0b1c7d1e-1111-4222-8333-123456789ABC";

/// Connecting a browser extension by its link.
class TestExtensionConnect : public QObject {
    Q_OBJECT
private slots:
    void init();
    void linkWaitsForSignIn();
    void retriesFailedApproval();
    void rejectsExpiredRequest_data();
    void rejectsExpiredRequest();
    void brokenLinkOpensSettings();

private:
    void ask(std::chrono::milliseconds lasts) {
        const QString end =
            QDateTime::currentDateTimeUtc().addMSecs(lasts.count()).toString(Qt::ISODateWithMs);
        server_.rows(
            "insert into extensionRequests (requestId, clientName, userCode, expiresAt) values "
            "(:id, 'Browser', 'QK7-42M', :end)",
            {{"id", address.section('/', -1).toStdString()}, {"end", end.toStdString()}});
    }
    std::string status() {
        return server_.rows("select status from extensionRequests")[0]["status"];
    }
    size_t approvals() {
        return server_
            .requests("POST",
                "/v1/extension-auth/requests/" + address.section('/', -1).toStdString() +
                    "/approve")
            .size();
    }

    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestExtensionConnect::init() {
    server_.clearFaults();
    server_.rows("delete from extensionRequests");
    server_.rows("delete from accounts where email = 'a@b.c'");
    server_.addAccount("a@b.c", "kotoba42");
    learner_ = std::make_unique<Learner>(server_);
}

void TestExtensionConnect::linkWaitsForSignIn() {
    ask(10min);
    learner_->start(address);
    QVERIFY(learner_->comesTo("/login"));
    Learner::tryToSignIn(*learner_->app, "a@b.c", "kotoba42").detach();
    QVERIFY(learner_->comesTo(address));
    QVERIFY(learner_->reads("extension-connect-code", "QK7-42M"));
    QCOMPARE(learner_->textOf("extension-connect-account"), "a@b.c");

    server_.injectFault({.method = "POST",
        .path = "/v1/extension-auth/requests/{id}/approve",
        .delay = 300ms,
        .drop = dev::Fault::AfterWork,
        .times = 1});
    learner_->press("extension-connect-approve");
    learner_->app->router.back();  // blocked until the request is decided
    QCOMPARE(learner_->location(), address);
    QVERIFY(learner_->reads("extension-connect-approve", CommonTexts(learner_->app->texts).done()));
    QCOMPARE(status(), "approved");
    learner_->press("extension-connect-approve");
    QCOMPARE(learner_->location(), "/settings");
}

void TestExtensionConnect::retriesFailedApproval() {
    ask(24h * 365'000);  // practically unlimited
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    learner_->app->router.go(address);
    QVERIFY(learner_->sees("extension-connect-account"));
    server_.injectFault({.method = "POST",
        .path = "/v1/extension-auth/requests/{id}/approve",
        .status = 503,
        .times = 1});
    learner_->press("extension-connect-approve");
    QVERIFY(learner_->sees("extension-connect-error"));
    learner_->press("extension-connect-approve");
    QTRY_COMPARE(status(), "approved");
}

void TestExtensionConnect::rejectsExpiredRequest_data() {
    QTest::addColumn<int>("lasts");  // milliseconds
    QTest::newRow("before") << -1000;
    QTest::newRow("meanwhile") << 2000;
}

void TestExtensionConnect::rejectsExpiredRequest() {
    QFETCH(int, lasts);
    const auto before = approvals();
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    ask(std::chrono::milliseconds(lasts));
    learner_->app->router.go(address);
    if (lasts > 0) QVERIFY(learner_->sees("extension-connect-cancel"));
    QVERIFY(learner_->reads("extension-connect-approve", CommonTexts(learner_->app->texts).done()));
    QVERIFY(!learner_->find("extension-connect-cancel"));
    learner_->press("extension-connect-approve");
    QCOMPARE(learner_->location(), "/settings");
    QCOMPARE(approvals(), before);
}

void TestExtensionConnect::brokenLinkOpensSettings() {
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    learner_->app->router.go(address + "0");
    QCOMPARE(learner_->location(), "/settings");
}

QTEST_MAIN(TestExtensionConnect)
#include "test_extension_connect.moc"
