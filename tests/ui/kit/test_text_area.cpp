#include "stage.h"
#include <QClipboard>

class TestTextArea : public QObject {
    Q_OBJECT
private slots:
    void init() { failOnWarnings(); }
    void limitsLength_data();
    void limitsLength();
    void longPasteDoesNotFreeze();
    void undoesInput();
    void growsThenScrolls();
    void tabMovesFocus();
    void pageScrollsToFocusedArea();
};

using Doing = std::function<void(Stage &)>;

static Doing paste(const QString &text) {
    return [=](Stage &stage) {
        QGuiApplication::clipboard()->setText(text);
        QTest::keySequence(&stage.window, QKeySequence::Paste);
    };
}

void TestTextArea::limitsLength_data() {
    QTest::addColumn<QString>("before");
    QTest::addColumn<int>("caret");
    QTest::addColumn<Doing>("doing");
    QTest::addColumn<QString>("after");
    const auto row = [](const char *name, const QString &before, int caret, Doing doing,
                         const QString &after) {
        QTest::newRow(name) << before << caret << doing << after;
    };
    row("typed at the end", "abcdefg", 7, [](auto &stage) { stage.type("hij"); }, "abcdefgh");
    row(
        "typed before what is there", "abcdefgh", 0, [](auto &stage) { stage.type("x"); },
        "abcdefgh");
    row("pasted before what is there", "abcd", 0, paste("123456"), "1234abcd");
    row("half a character", "abcdefg", 7, paste("😀"), "abcdefg");
    row(
        "new lines", "abcdef", 6,
        [](auto &stage) {
            for (int i = 0; i < 3; ++i) QTest::keyClick(&stage.window, Qt::Key_Return);
        },
        "abcdef\n\n");
    row(
        "composed", "abcdefg", 7,
        [](auto &stage) {
            stage.compose("하");
            stage.compose("구", "한");
            stage.compose("어", "국");
            // the input method is still composing the last syllable
            QCOMPARE(stage.item->property("text"), "abcdefg한국");
            stage.compose({}, "어");
        },
        "abcdefg한");
    row(
        "composed and given up", "abcdefg", 7,
        [](auto &stage) {
            stage.compose("하");
            stage.compose("구", "한");
            stage.compose("어", "국");
            stage.compose({});
        },
        "abcdefg한");
}

void TestTextArea::limitsLength() {
    QFETCH(QString, before);
    QFETCH(int, caret);
    QFETCH(Doing, doing);
    Stage stage("QueltaTextArea { width: 300; focus: true; maximumLength: 8 }");
    stage.item->setProperty("text", before);
    stage.item->setProperty("cursorPosition", caret);
    doing(stage);
    QTEST(stage.item->property("text").toString(), "after");
}

void TestTextArea::longPasteDoesNotFreeze() {
    Stage stage("QueltaTextArea { width: 500; focus: true; maximumLength: 5000; room: 20000 }");
    const std::clock_t before = std::clock();  // CPU time, independent of other load
    paste(QString("むかしむかし。\n").repeated(600'000))(stage);
    const double seconds = double(std::clock() - before) / CLOCKS_PER_SEC;
    QVERIFY2(seconds < 1.5, qPrintable(QString::number(seconds)));
    QCOMPARE(stage.item->property("text").toString().size(), 20000);
}

void TestTextArea::undoesInput() {
    Stage stage("QueltaTextArea { width: 300; focus: true; maximumLength: 8 }");
    stage.type("abc");
    paste("1234567")(stage);
    QCOMPARE(stage.item->property("text"), "abc12345");
    QTest::keySequence(&stage.window, QKeySequence::Undo);
    QCOMPARE(stage.item->property("text"), "abc");
}

void TestTextArea::growsThenScrolls() {
    Stage stage("QueltaTextArea { width: 300; focus: true; minimumLines: 3; maximumLines: 5 }");
    const auto caret = [&] {
        QQuickItem *edit = stage.window.activeFocusItem();
        return edit->mapRectToItem(stage.item.get(), edit->property("cursorRectangle").toRectF());
    };
    QList<double> heights, carets;
    for (int lines = 1; lines <= 7; ++lines) {
        heights += stage.item->height();
        carets += caret().top();
        QTest::keyClick(&stage.window, Qt::Key_Return);
    }
    QCOMPARE(heights, (QList<double>{85, 85, 85, 106, 127, 127, 127}));
    for (int i = 1; i < 7; ++i) QCOMPARE(carets[i] - carets[i - 1], i < 5 ? 21 : 0);
    QVERIFY(caret().bottom() <= 127 && caret().top() > 85);
    QTest::keySequence(&stage.window, QKeySequence::MoveToStartOfDocument);
    QVERIFY(caret().top() >= 0);
}

void TestTextArea::tabMovesFocus() {
    Stage stage(
        "Column { QueltaButton { objectName: 'before'; text: 'Before' } QueltaTextArea { "
        "objectName: 'area'; focus: true } QueltaButton { objectName: 'after'; text: 'After' } }");
    const auto reaches = [&](const QString &key) { return stage.find(key)->hasActiveFocus(); };
    QTest::keyClick(&stage.window, Qt::Key_Tab);
    QVERIFY(reaches("after"));
    QTest::keyClick(&stage.window, Qt::Key_Backtab);
    QVERIFY(reaches("area"));
    QTest::keyClick(&stage.window, Qt::Key_Backtab);
    QVERIFY(reaches("before"));
    QCOMPARE(stage.find("area")->property("text"), "");
}

void TestTextArea::pageScrollsToFocusedArea() {
    Stage stage(
        "ScrollColumn { width: 600; height: 300; QueltaButton { text: 'Before' } QueltaTextArea { "
        "objectName: 'area'; text: 'a\\n'.repeat(50) } Gap { height: 900 } }");
    stage.press("area");
    const double top = stage.find("area")->mapToScene({}).y();
    QVERIFY2(top >= 0 && top + 127 <= 300, qPrintable(QString::number(top)));
}

QTEST_MAIN(TestTextArea)
#include "test_text_area.moc"
