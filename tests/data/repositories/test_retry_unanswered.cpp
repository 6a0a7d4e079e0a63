#include "result_of.h"
#include "retry_unanswered.h"

using namespace std::chrono_literals;

class TestRetryUnanswered : public QObject {
    Q_OBJECT
private slots:
    void retriesOnlyAtOnce_data();
    void retriesOnlyAtOnce();

private:
    Task<int> send(std::chrono::seconds taken, HttpFailure failure) {
        if (++attempts_ == 2) co_return 7;
        syncClock(momentNow() + taken);
        throw failure;
    }
    int attempts_ = 0;
};

void TestRetryUnanswered::retriesOnlyAtOnce_data() {
    QTest::addColumn<HttpFailure>("failure");
    QTest::addColumn<std::chrono::seconds>("taken");
    QTest::addColumn<int>("attempts");
    const HttpFailure lost(HttpFailure::ReceiveTimeout, "nobody answered");
    QTest::newRow("no response") << lost << 0s << 2;
    QTest::newRow("refused") << HttpFailure({.status = 409}) << 0s << 1;
    QTest::newRow("asleep for an hour meanwhile") << lost << std::chrono::seconds(1h) << 1;
}

void TestRetryUnanswered::retriesOnlyAtOnce() {
    QFETCH(HttpFailure, failure);
    QFETCH(std::chrono::seconds, taken);
    QFETCH(int, attempts);
    attempts_ = 0;
    const auto result = retryUnanswered(*this, [&] { return send(taken, failure); });
    if (attempts == 2) QCOMPARE(resultOf(result), 7);
    else QVERIFY_THROWS_EXCEPTION(HttpFailure, resultOf(result));
    QCOMPARE(attempts_, attempts);
}

QTEST_GUILESS_MAIN(TestRetryUnanswered)
#include "test_retry_unanswered.moc"
