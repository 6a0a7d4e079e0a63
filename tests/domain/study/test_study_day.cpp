#include "domain/study/study_day.h"
#include <QtTest>

using namespace std::literals;

class TestStudyDay : public QObject {
    Q_OBJECT
private slots:
    void startsAtConfiguredTime_data();
    void startsAtConfiguredTime();
};

void TestStudyDay::startsAtConfiguredTime_data() {
    QTest::addColumn<std::string>("utc");
    QTest::addColumn<int>("start");  // minutes after midnight
    QTest::addColumn<QString>("day");
    QTest::newRow("midnight in Seoul") << "2026-01-01T15:00:00Z"s << 0 << "2026-01-02";
    QTest::newRow("just before") << "2026-01-01T14:59:59.999Z"s << 0 << "2026-01-01";
    QTest::newRow("before four o'clock") << "2026-01-01T18:59:00Z"s << 240 << "2026-01-01";
    QTest::newRow("at four o'clock") << "2026-01-01T19:00:00Z"s << 240 << "2026-01-02";
    QTest::newRow("short month and day") << "2026-03-07T00:00:00Z"s << 0 << "2026-03-07";
    QTest::newRow("before 1970, in a leap year") << "1968-02-29T12:00:00Z"s << 1439 << "1968-02-28";
    QTest::newRow("long ago") << "0987-01-07T03:00:00Z"s << 0 << "0987-01-07";
}

void TestStudyDay::startsAtConfiguredTime() {
    QFETCH(std::string, utc);
    QFETCH(int, start);
    const Moment moment = DateTime::fromText(utc)->moment();
    for (const char *zone : {"America/Los_Angeles", "Asia/Seoul"}) {
        qputenv("TZ", zone);
        tzset();
        QTEST(studyDayOf(moment, std::chrono::minutes(start)), "day");
    }
    const auto daysUntil = [&](Moment later) {
        return studyDaysBetween(moment, later, std::chrono::minutes(start));
    };
    const Moment next = nextStudyDay(moment, std::chrono::minutes(start));
    QCOMPARE(daysUntil(next), 1);
    QCOMPARE(daysUntil(next - 1us), 0);
}

QTEST_GUILESS_MAIN(TestStudyDay)
#include "test_study_day.moc"
