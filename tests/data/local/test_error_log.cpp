#include "core/http/http.h"
#include "data/local/error_log.h"
#include <QTemporaryDir>
#include <QtTest>

class TestErrorLog : public QObject {
    Q_OBJECT
private slots:
    void describesFailures_data();
    void describesFailures();
    void keepsTheLastTwenty();
};

void TestErrorLog::describesFailures_data() {
    QTest::addColumn<std::exception_ptr>("failure");
    QTest::addColumn<QString>("text");
    const auto row = [](const char *text, auto failure) {
        QTest::newRow(text) << std::make_exception_ptr(failure) << QString(text);
    };
    row("HTTP 409 DUPLICATE_WORD",
        HttpFailure(
            HttpAnswer{.status = 409, .body = R"({"code": "DUPLICATE_WORD", "detail": "猫"})"}));
    row("HTTP 500", HttpFailure(HttpAnswer{.status = 500}));
    row("HttpFailure.connectionTimeout",
        HttpFailure(HttpFailure::ConnectionTimeout, "https://server/v1/words?q=secret"));
    row("PreferencesFailure", PreferencesFailure("disk full"));
}

void TestErrorLog::describesFailures() {
    QFETCH(std::exception_ptr, failure);
    QTEST(describeError(failure), "text");
}

void TestErrorLog::keepsTheLastTwenty() {
    const QTemporaryDir folder;
    Preferences preferences(folder.path());
    preferences.setText("error_log_v1", "no list").start();
    ErrorLog log(preferences);
    QVERIFY(log.entries().isEmpty());
    for (int status = 400; status <= 420; ++status)
        log.record(std::make_exception_ptr(HttpFailure(HttpAnswer{.status = status})));
    const QStringList entries = log.entries();
    QCOMPARE(entries.size(), 20);
    QVERIFY(entries.first().endsWith("Z HTTP 420") && entries.last().endsWith("Z HTTP 401"));
    const auto moment = QDateTime::fromString(entries.first().first(20), Qt::ISODate);
    QVERIFY(qAbs(moment.secsTo(QDateTime::currentDateTimeUtc())) < 5);
}

QTEST_GUILESS_MAIN(TestErrorLog)
#include "test_error_log.moc"
