#include "domain/practice/jlpt_level.h"
#include <QtTest>

class TestJlptLevel : public QObject {
    Q_OBJECT
private slots:
    void readsFirstTag_data();
    void readsFirstTag();
};

void TestJlptLevel::readsFirstTag_data() {
    QTest::addColumn<QStringList>("tags");
    QTest::addColumn<int>("level");
    QTest::newRow("one") << QStringList{"jlpt-n5"} << 5;
    QTest::newRow("several") << QStringList{"jlpt-n1", "jlpt-n3"} << 1;
    QTest::newRow("first digit") << QStringList{"n10"} << 1;
    QTest::newRow("none") << QStringList() << -1;
    QTest::newRow("no digit in the first") << QStringList{"common", "jlpt-n3"} << -1;
}

void TestJlptLevel::readsFirstTag() {
    QFETCH(QStringList, tags);
    QTEST(parseJlpt(tags).value_or(-1), "level");
}

QTEST_GUILESS_MAIN(TestJlptLevel)
#include "test_jlpt_level.moc"
