#include "core/waiting.h"
#include "features/assistant/background_execution.h"
#include <QtTest>

static Task<QVariant> later(QObject &host, bool grants) {
    co_await pause(host, std::chrono::milliseconds(1));
    co_return grants;
}

class TestBackgroundExecution : public QObject {
    Q_OBJECT
private slots:
    void init() { told_.clear(); }
    void requestsAndReleasesTime();
    void releasesLateGrant();
    void expiresOnce();
    void worksWithoutHost();

private:
    /// A host that suspends background applications.
    void serve(HostChannels &host, bool grants) {
        for (const QString method : {"begin", "end"})
            host.registerMethod("quelta/assistant_background", method,
                [=, this, &host](const QVariantMap &arguments) {
                    told_ += method;
                    id_ = arguments["id"].toString();
                    return later(host, grants);
                });
    }
    QStringList told_;
    QString id_;
};

void TestBackgroundExecution::requestsAndReleasesTime() {
    for (const bool grants : {true, false}) {
        HostChannels host;
        serve(host, grants);
        auto time =
            std::make_unique<AssistantBackgroundExecution>(host, [] { qFatal("nothing ran out"); });
        QTest::qWait(20);
        time.reset();
        QTest::qWait(20);
    }
    QCOMPARE(told_, QStringList({"begin", "end", "begin"}));
}

void TestBackgroundExecution::releasesLateGrant() {
    HostChannels host;
    serve(host, true);
    AssistantBackgroundExecution(host, [] {});
    QTRY_COMPARE(told_, QStringList({"begin", "end"}));
}

void TestBackgroundExecution::expiresOnce() {
    HostChannels host;
    serve(host, true);
    int times = 0;
    {
        const AssistantBackgroundExecution time(host, [&] { ++times; });
        host.publish("quelta/assistant_background", {{"expired", "another"}});
        for (int i = 0; i < 2; ++i) host.publish("quelta/assistant_background", {{"expired", id_}});
        QTest::qWait(20);
    }
    QTest::qWait(20);
    QCOMPARE(times, 1);
    QCOMPARE(told_, QStringList({"begin"}));
}

void TestBackgroundExecution::worksWithoutHost() {
    int failures = 0;
    const auto before = std::exchange(unhandledFailure, [&](auto) { ++failures; });
    HostChannels host;
    AssistantBackgroundExecution(host, [] {});
    QTest::qWait(20);
    QCOMPARE(failures, 0);
    unhandledFailure = before;
}

QTEST_GUILESS_MAIN(TestBackgroundExecution)
#include "test_background_execution.moc"
