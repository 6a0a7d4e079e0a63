#include "assistive_technology.h"
#include "stage.h"

using Doing = std::function<void(Stage &)>;

class TestSwipeRow : public QObject {
    Q_OBJECT
private slots:
    void init() { failOnWarnings(); }
    void swipeRunsAction_data();
    void swipeRunsAction();
    void revealedActionIsSaid();
    void removedRowPassesFocusOn_data();
    void removedRowPassesFocusOn();
};

static const QByteArray list = R"(ScrollList {
    id: list
    property string log
    width: 600
    height: 400
    model: 20
    delegate: SwipeRow {
        id: row
        required property int index
        objectName: 'row' + index
        width: ListView.view.contentWidth
        text: 'Master'
        onPulled: list.log += 'pulled ' + index
        CardRow { objectName: 'card' + row.index; text: 'Word'; onClicked: list.log += 'opened ' + row.index }
    }
})";

/// Until the learner can have read the action that a key has revealed.
static void wait() { QTest::qWait(450); }

void TestSwipeRow::swipeRunsAction_data() {
    QTest::addColumn<Doing>("doing");
    QTest::addColumn<QString>("log");
    const auto row = [](const char *name, Doing doing, const char *log) {
        QTest::newRow(name) << doing << QString(log);
    };
    const auto drag = [](QPoint way) {
        return [way](Stage &stage) {
            const QPoint from = stage.middleOf("card1");
            QTest::mousePress(&stage.window, Qt::LeftButton, {}, from);
            for (int step = 1; step <= 10; ++step)
                QTest::mouseMove(&stage.window, from + way * step / 10);
            QTest::mouseRelease(&stage.window, Qt::LeftButton, {}, from + way);
        };
    };
    const auto glide = [](QPoint way) {  // two fingers on a touchpad
        return [way](Stage &stage) {
            const QPointF at = stage.middleOf("card1");
            for (int step = 0; step < 10; ++step) {
                QWheelEvent event(at, at, way / 10, way / 10, Qt::NoButton, Qt::NoModifier,
                    Qt::NoScrollPhase, false);
                QCoreApplication::sendEvent(&stage.window, &event);
            }
        };
    };
    const auto type = [](QList<Qt::Key> keys) {
        return [keys](Stage &stage) {
            stage.find("card1")->forceActiveFocus(Qt::TabFocusReason);
            for (const Qt::Key key : keys) QTest::keyClick(&stage.window, key);
        };
    };
    row("pulled far", drag({250, 5}), "pulled 1");
    row("let go early", drag({120, 5}), "");
    row("pulled the other way", drag({-250, 5}), "");
    row("a press", [](Stage &stage) { stage.press("card1"); }, "opened 1");
    row("two fingers", glide({250, 20}), "pulled 1");
    row("two fingers, a little", glide({80, 10}), "");
    row("the list scrolls", glide({-60, -250}), "");
    row("the arrow key twice, too fast to read the action", type({Qt::Key_Right, Qt::Key_Right}),
        "");
    const auto lookAndPress = [=](Qt::Key key) {
        return [=](Stage &stage) {
            type({Qt::Key_Right})(stage);
            wait();
            type({key})(stage);
        };
    };
    row("the arrow key, and again", lookAndPress(Qt::Key_Right), "pulled 1");
    row("the arrow key, and Enter", lookAndPress(Qt::Key_Return), "pulled 1");
    row("a look, and back", type({Qt::Key_Right, Qt::Key_Left, Qt::Key_Right}), "");
    row("a look, and on to the next row",
        type({Qt::Key_Right, Qt::Key_Down, Qt::Key_Up, Qt::Key_Right}), "");
}

void TestSwipeRow::swipeRunsAction() {
    QFETCH(Doing, doing);
    QFETCH(QString, log);
    Stage stage(list);
    stage.window.grabWindow();
    const double height = stage.find("row1")->height();
    doing(stage);
    QTRY_COMPARE(stage.log(), log);
    QTest::qWait(250);  // the end of the gesture is detected by a timeout
    QCOMPARE(stage.log(), log);
    QCOMPARE(stage.find("row1")->height(), height);  // the item still exists
}

void TestSwipeRow::revealedActionIsSaid() {
    Stage stage(list);
    stage.window.grabWindow();
    const ScreenReader reader;
    stage.find("card1")->forceActiveFocus(Qt::TabFocusReason);
    QTest::keyClick(&stage.window, Qt::Key_Right);
    QTRY_COMPARE(reader.announced, QStringList("Master?"));
}

void TestSwipeRow::removedRowPassesFocusOn_data() {
    QTest::addColumn<QString>("row");
    QTest::addColumn<QString>("next");
    QTest::newRow("first") << "a" << "b";
    QTest::newRow("in the middle") << "b" << "c";
    QTest::newRow("last") << "c" << "b";
}

void TestSwipeRow::removedRowPassesFocusOn() {
    QFETCH(QString, row);
    QFETCH(QString, next);
    Stage stage(R"(ScrollList {
        id: list
        width: 600
        height: 400
        model: ListModel { ListElement { name: 'a' } ListElement { name: 'b' } ListElement { name: 'c' } }
        delegate: SwipeRow {
            required property string name
            required property int index
            width: ListView.view.contentWidth
            text: 'Master'
            onPulled: list.model.remove(index)
            CardRow { objectName: parent.parent.name; text: 'Word' }
        }
    })");
    stage.window.grabWindow();
    stage.find(row)->forceActiveFocus(Qt::TabFocusReason);
    QTest::keyClick(&stage.window, Qt::Key_Right);
    wait();
    QTest::keyClick(&stage.window, Qt::Key_Right);
    QTRY_COMPARE(stage.window.activeFocusItem()->objectName(), next);
}

QTEST_MAIN(TestSwipeRow)
#include "test_swipe_row.moc"
