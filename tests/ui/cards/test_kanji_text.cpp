#include "assistive_technology.h"
#include "viewer.h"

class TestKanjiText : public QObject {
    Q_OBJECT
private slots:
    void initTestCase() { viewer = std::make_unique<Viewer>(server); }
    void init() { failOnWarnings(); }
    void eachKanjiOpensItsCard_data();
    void eachKanjiOpensItsCard();
    void clickClosesOpenCard();
    void opensByKeyboard();
    void reportsMistakes_data();
    void reportsMistakes();
    void showsHiragana();
    void leavesRoomForGaps();
    void closesShrunkGaps();
    void cleanupTestCase() { viewer.reset(); }

private:
    QRectF letter(int position) { return viewer->letter(*viewer->shown, position); }
    DevServer server;
    std::unique_ptr<Viewer> viewer;
};

void TestKanjiText::eachKanjiOpensItsCard_data() {
    QTest::addColumn<int>("top");
    QTest::addColumn<bool>("above");
    QTest::newRow("below the line") << 100 << false;
    QTest::newRow("above it, near the lower edge") << 700 << true;
}

void TestKanjiText::eachKanjiOpensItsCard() {
    QFETCH(int, top);
    QFETCH(bool, above);
    const QString text = "日本語を勉強する人々";
    viewer->show("KanjiText { width: 70; leading: 1.5; text: '" + text.toUtf8() + "' }");
    viewer->shown->setY(top);
    QVERIFY(letter(9).y() > letter(0).y() + 20);  // wrapped to several lines
    for (int i = 0; i < text.size(); ++i) {
        viewer->pressAt(letter(i).center());
        QCOMPARE(viewer->openKanjiCard(),
            QString("日本語勉強人").contains(text[i]) ? QString(text[i]) : QString());
        QQuickItem *card = viewer->find("kanji-card");
        if (!card) continue;
        QTRY_COMPARE(
            card->property("card").value<KanjiCardState>().status, KanjiCardStatus::Loaded);
        const QRectF box = card->mapRectToScene(card->boundingRect());
        QVERIFY(std::abs(above ? letter(i).top() - 8 - box.bottom()
                               : box.top() - letter(i).bottom() - 8) <= 2);
        QCOMPARE(box.left(), std::round(letter(i).center().x()));
        viewer->pressKey(Qt::Key_Escape);
        QTRY_VERIFY(!viewer->find("kanji-card"));
    }
}

void TestKanjiText::clickClosesOpenCard() {
    viewer->show("KanjiText { text: '日本語' }");
    viewer->pressAt(letter(0).center());
    QCOMPARE(viewer->openKanjiCard(), "日");
    viewer->pressAt(letter(2).center());
    QTRY_VERIFY(!viewer->find("kanji-card"));
    viewer->pressAt(letter(2).center());
    QCOMPARE(viewer->openKanjiCard(), "語");
    viewer->pressKey(Qt::Key_Escape);
}

void TestKanjiText::opensByKeyboard() {
    viewer->show("KanjiText { text: '日本を見る' }");
    const ScreenReader reader;
    viewer->shown->nextItemInFocusChain()->forceActiveFocus(Qt::TabFocusReason);
    viewer->pressKey(Qt::Key_Right);
    viewer->pressKey(Qt::Key_Right);
    const auto *focused = QAccessible::queryAccessibleInterface(viewer->window.activeFocusItem());
    QVERIFY(focused && focused->state().focused);
    QCOMPARE(focused->text(QAccessible::Name), "日本を見る");
    QVERIFY(reader.read(*viewer->shown->childItems().last()).split('\n').contains("見"));
    for (const Qt::Key key : {Qt::Key_Return, Qt::Key_Space}) {
        viewer->pressKey(key);
        QCOMPARE(viewer->openKanjiCard(), "見");
        viewer->pressKey(Qt::Key_Escape);  // the focus is restored
        QTRY_VERIFY(!viewer->find("kanji-card"));
    }
}

void TestKanjiText::reportsMistakes_data() {
    QTest::addColumn<int>("status");
    QTest::addColumn<QString>("message");
    QTest::newRow("unknown kanji") << 404 << "No kanji info";
    QTest::newRow("server error") << 500 << "Couldn't load";
    QTest::newRow("no connection") << 0 << "Couldn't load";
}

void TestKanjiText::reportsMistakes() {
    QFETCH(int, status);
    QFETCH(QString, message);
    server.injectFault({.path = "/v1/kanji",
        .status = status,
        .drop = status ? dev::Fault::No : dev::Fault::BeforeWork});
    viewer->show("KanjiText { text: '日本語' }");
    viewer->pressAt(letter(0).center());
    QVERIFY(viewer->reads("kanji-card-message", message));
    viewer->pressKey(Qt::Key_Escape);
    server.clearFaults();
}

void TestKanjiText::showsHiragana() {
    const KanjiResponse kanji{.character = "学",
        .jlptLevel = 5,
        .readings = {{.meanings = {"study", "learning"},
                         .meaningsKo = {"배울 학"},
                         .reading = "ガク",
                         .readingType = "on"},
            {.meanings = {"to learn"}, .reading = "まな.ぶ", .readingType = "kun"},
            {.meanings = {"a name"}, .reading = "サトル", .readingType = "nanori"}}};
    const KanjiCardState english = kanjiCardOf(kanji, AppLocale::en),
                         korean = kanjiCardOf(kanji, AppLocale::ko);
    QCOMPARE(english.onReadings, (QList<KanjiReading>{{"がく", "study, learning"}}));
    QCOMPARE(korean.onReadings, (QList<KanjiReading>{{"がく", "배울 학"}}));
    QCOMPARE(korean.kunReadings, (QList<KanjiReading>{{"まな.ぶ", "to learn"}}));
}

void TestKanjiText::leavesRoomForGaps() {
    viewer->show(
        "KanjiText { text: '____は____日____'; placeholder: '____'; gap: Item { objectName: 'gap'; "
        "width: 50; height: 1 } }");
    viewer->pressAt(letter(3).center());
    QCOMPARE(viewer->openKanjiCard(), "日");
    viewer->pressKey(Qt::Key_Escape);
    QList<qreal> places;
    for (QQuickItem *item : viewer->shown->childItems().last()->childItems())
        if (item->objectName() == "gap") places += item->x();
    QCOMPARE(places, (QList<qreal>{0, letter(2).x() - 300, letter(4).x() - 300}));
    QCOMPARE(places[1], 50 + letter(1).width());
}

void TestKanjiText::closesShrunkGaps() {
    const auto show = [this](int room) {
        viewer->show("KanjiText { id: text; property int room: " + QByteArray::number(room) +
            "; text: '今____日'; placeholder: '____'; gap: Item { width: text.room; height: 1 } }");
        return viewer->window.grabWindow();
    };
    const QImage small = show(20);
    QVERIFY(show(80) != small);
    viewer->shown->setProperty("room", 20);
    QCOMPARE(viewer->window.grabWindow(), small);
}

QTEST_MAIN(TestKanjiText)
#include "test_kanji_text.moc"
