#include "stage.h"

class TestTourAnchors : public QObject {
    Q_OBJECT
private slots:
    void init() { failOnWarnings(); }
    void returnsVisibleRect_data();
    void returnsVisibleRect();
    void latestAnchorWins();
    void followsIdentifier();
};

void TestTourAnchors::returnsVisibleRect_data() {
    QTest::addColumn<QByteArray>("qml");
    QTest::addColumn<QRectF>("seen");  // empty if invisible
    QTest::addColumn<bool>("fully");
    const QByteArray anchor =
        "Rectangle { TourAnchor.identifier: 'words.add'; width: 80; height: 40; ";
    const auto row = [&](const char *name, const QByteArray &qml, QRectF seen, bool fully) {
        QTest::newRow(name) << qml << seen << fully;
    };
    const auto list = [&](const char *name, const char *scrolled, QRectF seen, bool fully) {
        row(name,
            "Item { Flickable { x: 10; y: 20; width: 60; height: 100; contentHeight: 400; "
            "contentY: " +
                QByteArray(scrolled) + "; " + anchor + "y: 50 } } }",
            seen, fully);
    };
    row("alone, partly off the window", "Item { " + anchor + "x: 560; y: -10 } }",
        {560, -10, 80, 40}, true);
    row("not laid out", "Item { Item { TourAnchor.identifier: 'words.add' } }", {}, false);
    row("on a hidden page", "Item { visible: false; " + anchor + "} }", {}, false);
    list("in a list, wider than that", "0", {10, 70, 60, 40}, true);
    list("half scrolled out", "70", {10, 20, 60, 20}, false);
    list("scrolled out", "95", {}, false);
    list("cut by a hair", "50.4", {10, 20, 60, 39.6}, true);
    list("cut by more", "50.6", {10, 20, 60, 39.4}, false);
}

void TestTourAnchors::returnsVisibleRect() {
    QFETCH(QByteArray, qml);
    QFETCH(QRectF, seen);
    QFETCH(bool, fully);
    Stage stage(qml);
    const TourAnchors &anchors = stage.kit.tourAnchors;
    const auto found = anchors.rectOf("words.add");
    QCOMPARE(found.has_value(), !seen.isEmpty());
    if (found) QCOMPARE(*found, seen);
    QCOMPARE(anchors.fullyVisibleRectOf("words.add"), fully ? found : std::nullopt);
    QVERIFY(!anchors.rectOf("words.sort"));
    stage.item->setParentItem(nullptr);
    QVERIFY(!anchors.rectOf("words.add"));
}

void TestTourAnchors::latestAnchorWins() {
    Stage stage(
        "Item { property bool first: true; property bool second: false\n"
        "Loader { active: parent.first; sourceComponent: Item { width: 10; height: 10; "
        "TourAnchor.identifier: 'quiz.card' } }\n"
        "Loader { active: parent.second; sourceComponent: Item { width: 20; height: 20; "
        "TourAnchor.identifier: 'quiz.card' } } }");
    const auto width = [&] {
        return stage.kit.tourAnchors.rectOf("quiz.card").value_or(QRectF()).width();
    };
    QCOMPARE(width(), 10);
    stage.item->setProperty("second", true);
    QCOMPARE(width(), 20);
    stage.item->setProperty("first", false);
    QTest::qWait(0);  // until it is destroyed
    QCOMPARE(width(), 20);
    stage.item->setProperty("first", true);
    QCOMPARE(width(), 10);
    stage.item->setProperty("first", false);
    QTRY_COMPARE(width(), 0);  // the second one exists, but was replaced
}

void TestTourAnchors::followsIdentifier() {
    Stage stage(
        "Item { width: 30; height: 10; property string log: 'quiz.card'; TourAnchor.identifier: "
        "log }");
    const TourAnchors &anchors = stage.kit.tourAnchors;
    stage.item->setProperty("log", "quiz.actions");
    QVERIFY(!anchors.rectOf("quiz.card"));
    QVERIFY(anchors.rectOf("quiz.actions"));
    stage.item->setProperty("log", "");
    QVERIFY(!anchors.rectOf("quiz.actions") && !anchors.rectOf(""));
}

QTEST_MAIN(TestTourAnchors)
#include "test_tour_anchors.moc"
