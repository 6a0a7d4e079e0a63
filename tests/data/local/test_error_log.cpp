#include "core/http/http.h"
#include "data/local/error_log.h"
#include <QTemporaryDir>
#include <QtTest>

class TestErrorLog : public QObject {
    Q_OBJECT
private slots:
    void describesFailures_data();
    void describesFailures();
    void keepsLastTwentyEntries();
    void startsOverWhenUnreadable();
};

void TestErrorLog::describesFailures_data() {
    QTest::addColumn<std::exception_ptr>("failure");
    QTest::addColumn<QString>("text");
    const auto row = [](const char *text, auto failure) {
        QTest::newRow(text) << std::make_exception_ptr(failure) << QString(text);
    };
    row("HTTP 409 DUPLICATE_WORD",
        HttpFailure(
            HttpResponse{.status = 409, .body = R"({"code": "DUPLICATE_WORD", "detail": "猫"})"}));
    row("HTTP 500", HttpFailure(HttpResponse{.status = 500}));
    row("HttpFailure.connectionTimeout",
        HttpFailure(HttpFailure::ConnectionTimeout, "https://server/v1/words?q=secret"));
    row("PreferencesFailure", PreferencesFailure("disk full"));
}

void TestErrorLog::describesFailures() {
    QFETCH(std::exception_ptr, failure);
    QTEST(describeError(failure), "text");
}

void TestErrorLog::keepsLastTwentyEntries() {
    const QTemporaryDir folder;
    Preferences preferences(folder.path());
    preferences.setText("error_log_v1", "no list").detach();
    ErrorLog log(preferences);
    QVERIFY(log.entries().isEmpty());
    for (int status = 400; status <= 420; ++status)
        log.record(std::make_exception_ptr(HttpFailure(HttpResponse{.status = status})));
    const QStringList entries = log.entries();
    QCOMPARE(entries.size(), 20);
    QVERIFY(entries.first().endsWith("Z HTTP 420") && entries.last().endsWith("Z HTTP 401"));
    const auto moment = QDateTime::fromString(entries.first().first(20), Qt::ISODate);
    QVERIFY(qAbs(moment.secsTo(QDateTime::currentDateTimeUtc())) < 5);
}

void TestErrorLog::startsOverWhenUnreadable() {
    const QTemporaryDir folder;
    const auto failure = std::make_exception_ptr(HttpFailure(HttpResponse{.status = 500}));
    {
        Preferences preferences(folder.path());
        ErrorLog log(preferences);
        for (int i = 0; i < 20; ++i) log.write(QString(400, 'x')).detach();
    }
    Preferences preferences(folder.path());
    // a long value is on separate pages after the table
    QVERIFY(QFile::resize(folder.filePath("preferences.db"), 2 * 4096));
    QVERIFY_THROWS_EXCEPTION(PreferencesFailure, preferences.read("error_log_v1"));
    ErrorLog log(preferences);
    const auto before =
        std::exchange(unhandledFailure, [&](std::exception_ptr each) { log.record(each); });
    log.record(failure);
    QCOMPARE(log.entries().size(), 1);
    QVERIFY(log.entries().first().endsWith("HTTP 500"));
    unhandledFailure = before;
}

QTEST_GUILESS_MAIN(TestErrorLog)
#include "test_error_log.moc"
