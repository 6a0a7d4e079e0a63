#include "stage.h"

class TestChoices : public QObject {
    Q_OBJECT
private slots:
    void init() { failOnWarnings(); }
    void chipsSignalSelection_data();
    void chipsSignalSelection();
    void indicatorFollowsValue();
    void newLabelsKeepFocus_data();
    void newLabelsKeepFocus();
    void iconButtonsHaveNames();
    void tabOrderMatchesLayout_data();
    void tabOrderMatchesLayout();
};

void TestChoices::chipsSignalSelection_data() {
    QTest::addColumn<QByteArray>("settings");
    QTest::addColumn<QString>("log");
    QTest::newRow("chosen again") << QByteArray("value: 1") << "1 2 ";
    QTest::newRow("taken back") << QByteArray("value: 1; canDeselect: true") << "none 2 ";
    QTest::newRow("nothing chosen") << QByteArray("canDeselect: true") << "1 2 ";
    QTest::newRow("disabled") << QByteArray("value: 1; enabled: false") << "";
}

void TestChoices::chipsSignalSelection() {
    QFETCH(QByteArray, settings);
    Stage stage(
        "OptionChips { property string log; width: 600; options: [{ value: 1, label: 'One', key: "
        "'one' }, { value: 2, label: 'Two', key: 'two' }];"
        "onPicked: value => log += value + ' '; onDeselected: log += 'none '; " +
        settings + " }");
    stage.press("one");
    stage.press("two");
    QTEST(stage.log(), "log");
}

void TestChoices::indicatorFollowsValue() {
    Stage stage(
        "SegmentedControl { property string log; width: 600; value: 'b'; onPicked: picked => { log "
        "+= picked; value = picked }\n"
        "options: ['a', 'b', 'c'].map(value => ({ value, label: 'Part ' + value, key: value })) }");
    const auto line = [&] { return stage.item->property("place").toDouble(); };
    QTRY_COMPARE(line(), 1.0);
    stage.press("b");
    const QQuickItem *last = stage.find("c");
    // on its label
    QTest::mouseClick(
        &stage.window, Qt::LeftButton, {}, last->mapToScene({last->width() - 12, 24}).toPoint());
    QTRY_COMPARE(line(), 2.0);
    QTest::keyClick(&stage.window, Qt::Key_Left);
    QTest::keyClick(&stage.window, Qt::Key_Left);
    QTest::keyClick(&stage.window, Qt::Key_Return);
    QTRY_COMPARE(line(), 0.0);
    QCOMPARE(stage.log(), "bca");
}

void TestChoices::newLabelsKeepFocus_data() {
    QTest::addColumn<QByteArray>("control");
    for (const char *control : {"OptionChips", "SegmentedControl"})
        QTest::newRow(control) << QByteArray(control);
}

void TestChoices::newLabelsKeepFocus() {
    QFETCH(QByteArray, control);
    Stage stage(control +
        " { property string log; width: 600; value: 'a'; onPicked: value => log += value\n"
        "options: ['a', 'b', 'c'].map(value => ({ value, label: value + log.length, key: value })) "
        "}");
    stage.press("a");
    QTest::keyClick(&stage.window, Qt::Key_Right);
    QTest::keyClick(&stage.window, Qt::Key_Return);
    QCOMPARE(stage.log(), "ab");
}

void TestChoices::iconButtonsHaveNames() {
    Stage stage(
        "Item { width: 600; height: 400; QueltaButton { objectName: 'sort'; x: 560; y: 360; kind: "
        "QueltaButton.Ghost; icon.name: 'x'; text: 'Sort the words' }\n"
        "TipLayer { anchors.fill: parent } }");
    const auto *tip = stage.find("tip");
    QTest::mouseMove(&stage.window, stage.middleOf("sort"));
    QTRY_VERIFY(tip->isVisible());
    QVERIFY(stage.item->contains(tip->position()) &&
        stage.item->contains(tip->position() + QPointF(tip->width(), tip->height())));
    stage.press("sort");
    QVERIFY(!tip->isVisible());
    for (const bool visible : {false, true}) {  // the button returns to the resting pointer
        stage.find("sort")->setVisible(visible);
        QTRY_COMPARE(stage.find("sort")->property("hovered").toBool(), visible);
    }
    QTest::qWait(600);
    QVERIFY(!tip->isVisible());
}

void TestChoices::tabOrderMatchesLayout_data() {
    QTest::addColumn<QByteArray>("settings");
    QTest::addColumn<QStringList>("order");
    QTest::addColumn<double>("height");
    const QByteArray other = "; secondary: QueltaButton { objectName: 'other'; text: 'No' }";
    QTest::newRow("side by side") << "stacked: false" + other << QStringList{"other", "main"}
                                  << 44.0;
    QTest::newRow("stacked") << "stacked: true" + other << QStringList{"main", "other"} << 96.0;
    QTest::newRow("alone") << QByteArray("stacked: false") << QStringList{"main", "main"} << 44.0;
    QTest::newRow("alone in a stack")
        << QByteArray("stacked: true") << QStringList{"main", "main"} << 44.0;
}

void TestChoices::tabOrderMatchesLayout() {
    QFETCH(QByteArray, settings);
    QFETCH(QStringList, order);
    Stage stage(
        "ActionPair { width: 400; primary: QueltaButton { objectName: 'main'; text: 'Yes' } " +
        settings + " }");
    QTEST(stage.item->height(), "height");
    for (const QString &key : order) {
        QTest::keyClick(&stage.window, Qt::Key_Tab);
        QVERIFY(stage.find(key)->hasActiveFocus());
    }
    QVERIFY(stage.find(order[1])->mapToScene({}).y() >= stage.find(order[0])->mapToScene({}).y());
}

QTEST_MAIN(TestChoices)
#include "test_choices.moc"
