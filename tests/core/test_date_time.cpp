#include "core/date_time.h"
#include <QtTest>
#include <sys/syscall.h>
#include <unistd.h>

using namespace std::chrono;

static long wrongBy = 0;  // error of the system clock in seconds

extern "C" int clock_gettime(clockid_t clock, timespec *time) noexcept {
    const auto failure = syscall(SYS_clock_gettime, clock, time);
    if (clock == CLOCK_REALTIME) time->tv_sec += wrongBy;
    return int(failure);
}

class TestDateTime : public QObject {
    Q_OBJECT
private slots:
    void initTestCase() { qputenv("TZ", "America/Los_Angeles"); }
    void roundTrips_data();
    void roundTrips();
    void rejectsInvalidText_data();
    void rejectsInvalidText();
    void dateIsIndependentOfTimeZone();
    void correctsWrongClock();
};

void TestDateTime::roundTrips_data() {
    QTest::addColumn<QByteArray>("text");
    QTest::addColumn<QByteArray>("written");
    QTest::addColumn<qint64>("moment");
    const auto row = [](const char *text, const char *written, qint64 moment) {
        QTest::newRow(text) << QByteArray(text) << QByteArray(written) << moment;
    };
    row("2025-03-01T09:00:00Z", "2025-03-01T09:00:00.000Z", 1740819600'000000);
    row("2025-03-01T09:00:00.1234567Z", "2025-03-01T09:00:00.123456Z", 1740819600'123456);
    row("2025-03-01T09:00:00.5+09:30", "2025-02-28T23:30:00.500Z", 1740785400'500000);
    row("2025-03-01 09:00-0100", "2025-03-01T10:00:00.000Z", 1740823200'000000);
    row("2025-03-01T09:00:00.000001", "2025-03-01T09:00:00.000001", 1740848400'000001);
    row("2025-07-01", "2025-07-01T00:00:00.000", 1751353200'000000);
    row("1969-12-31T23:59:59.999999Z", "1969-12-31T23:59:59.999999Z", -1);
}

void TestDateTime::roundTrips() {
    QFETCH(QByteArray, text);
    const auto time = DateTime::fromText(text.toStdString());
    QVERIFY(time);
    QTEST(QByteArray::fromStdString(time->text()), "written");
    QTEST(qint64(time->moment().time_since_epoch().count()), "moment");
    QCOMPARE(DateTime::fromText(time->text()), time);
}

void TestDateTime::rejectsInvalidText_data() {
    QTest::addColumn<QByteArray>("text");
    for (const char *text :
        {"", "soon", "2025-02-29", "2025-13-01", "2025-03-01T24:00Z", "2025-03-01T9:00Z",
            "2025-03-01T09:00:00.Z", "2025-03-01T09:00Zulu", "2025-03-01T09:00+", "25-03-01"})
        QTest::newRow(text) << QByteArray(text);
}

void TestDateTime::rejectsInvalidText() {
    QFETCH(QByteArray, text);
    QVERIFY(!DateTime::fromText(text.toStdString()));
}

void TestDateTime::dateIsIndependentOfTimeZone() {
    for (const char *text : {"2026-07-01", "2026-07-01T00:00:00Z", "2026-07-01T23:59:59Z"})
        QCOMPARE(DateTime::fromText(text)->date(), 2026y / July / 1);
}

void TestDateTime::correctsWrongClock() {
    const Moment now = momentNow();
    wrongBy = 9 * 3600;
    QVERIFY(momentNow() - now > 8h);
    for (const long first : {wrongBy, 0l}) {  // when the server tells the time
        syncClock(now + 24h);
        wrongBy = first;
        syncClock(now);
        for (const long error : {first, 7200l, -3600l}) {  // later changes have no effect
            wrongBy = error;
            QVERIFY(abs(momentNow() - now) < 1min);
        }
    }
    wrongBy = 0;
}

QTEST_GUILESS_MAIN(TestDateTime)
#include "test_date_time.moc"
