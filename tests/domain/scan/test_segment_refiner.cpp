/*
 * Checks the text sent for refining a segmentation and the filter applied to the answer. The
 * filter lets through only words that can be traced to the source text or the candidates.
 */
#include "domain/scan/segment_refiner.h"
#include <QtTest>

class TestSegmentRefiner : public QObject {
    Q_OBJECT
private slots:
    void sendsTextAndTerms();
    void addsNoWords_data();
    void addsNoWords();
};

void TestSegmentRefiner::sendsTextAndTerms() {
    // The candidates are a JSON array, so their quotes are escaped, while those in the text stay
    // plain.
    QCOMPARE(buildSegmentRefineInput("猫がいる。\n犬も\"いる\"。", {"猫", "犬", "\"いる\""}),
        "OCR text:\n猫がいる。\n犬も\"いる\"。\n\nCandidates: [\"猫\",\"犬\",\"\\\"いる\\\"\"]");
    QCOMPARE(buildSegmentRefineInput("", {}), "OCR text:\n\n\nCandidates: []");
}

void TestSegmentRefiner::addsNoWords_data() {
    QTest::addColumn<QStringList>("refined");
    QTest::addColumn<QStringList>("kept");
    // 図書館員 is new but stands in the text; 食べる does not, yet it was a candidate.
    QTest::newRow("joined, sorted and dropped")
        << QStringList{"図書館員", "食べる"} << QStringList{"図書館員", "食べる"};
    QTest::newRow("one of its own") << QStringList{"猫", "図書館員"} << QStringList{"図書館員"};
    // If nothing survives, the candidates come back unchanged.
    QTest::newRow("nothing but its own")
        << QStringList{"猫"} << QStringList{"図書館", "員", "食べる"};
    QTest::newRow("nothing") << QStringList() << QStringList{"図書館", "員", "食べる"};
}

void TestSegmentRefiner::addsNoWords() {
    QFETCH(QStringList, refined);
    QTEST(
        applyContainmentFilter(refined, "図書館員が食べた。", {"図書館", "員", "食べる"}), "kept");
}

QTEST_APPLESS_MAIN(TestSegmentRefiner)
#include "test_segment_refiner.moc"
