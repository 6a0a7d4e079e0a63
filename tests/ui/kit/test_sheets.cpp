#include "assistive_technology.h"
#include "learner.h"
#include "option_picker.h"

class TestSheets : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init();
    void isPositionedBesideTabs_data();
    void isPositionedBesideTabs();
    void returnsSelection_data();
    void returnsSelection();
    void closesInPlace();
    void closesWhenDraggedDown();
    void trapsFocus();
    void trapsAssistiveTechnology();
    void scrollsByKeyboard();
    void appliesSelectedSetting();
    void doubleClickOpensOneSheet();
    void popoverStaysInWindow_data();
    void popoverStaysInWindow();
    void longPopoverScrollsByKeyboard();
    void cleanupTestCase() { learner.reset(); }

private:
    /// Rectangle of the sheet or popover that contains the item.
    QRectF boxAround(const QString &key, double width) const {
        QQuickItem *item = learner->find(key);
        while (item && item->width() != width) item = item->parentItem();
        return item ? item->mapRectToScene({0, 0, item->width(), item->height()}) : QRectF();
    }
    DevServer server;
    std::unique_ptr<Learner> learner;
};

using Level = std::optional<int>;
static const QList<SegmentOption<Level>> levels{
    {std::nullopt, "None", "none"}, {5, "N5", "n5"}, {4, "N4", "n4"}};

void TestSheets::initTestCase() {
    server.addAccount("a@b.c", "kotoba42");
    learner = std::make_unique<Learner>(server);
    QVERIFY(learner->comeIn("a@b.c", "kotoba42"));
}

void TestSheets::init() {
    failOnWarnings();
    learner->resize({1120, 820});
    learner->app->router.go("/words");
}

void TestSheets::isPositionedBesideTabs_data() {
    QTest::addColumn<QString>("location");
    QTest::addColumn<int>("window");
    QTest::addColumn<int>("left");
    QTest::addColumn<int>("width");
    QTest::newRow("beside the sidebar") << "/words" << 1200 << 224 + (976 - 640) / 2 << 640;
    QTest::newRow("no sidebar") << "/words" << 800 << 80 << 640;
    QTest::newRow("narrow window") << "/words" << 600 << 0 << 600;
    QTest::newRow("from a page above the tabs") << "/settings/about" << 1200 << 280 << 640;
}

void TestSheets::isPositionedBesideTabs() {
    QFETCH(QString, location);
    QFETCH(int, window);
    QFETCH(int, left);
    QFETCH(int, width);
    learner->resize({window, 820});
    learner->app->router.go(location);
    // a sheet above a sheet has the same position
    for (const QString key : {"first", "second"}) {
        pickOption<Level>(learner->app->router, "Level", {{5, "N5", key}}, 5).detach();
        const QRectF box = boxAround(key, width);
        QCOMPARE(box.left(), left);
        QCOMPARE(box.bottom(), 820);
    }
}

void TestSheets::returnsSelection_data() {
    QTest::addColumn<std::function<void(Learner &)>>("doing");
    QTest::addColumn<std::optional<Level>>("answer");
    const auto row = [](const char *name, std::function<void(Learner &)> doing,
                         std::optional<Level> answer) { QTest::newRow(name) << doing << answer; };
    row("a value", [](auto &learner) { learner.press("n4"); }, Level(4));
    row("none is a value", [](auto &learner) { learner.press("none"); }, Level());
    row(
        "by keyboard, from the present value",
        [](auto &learner) {
            learner.pressKey(Qt::Key_Up);
            learner.pressKey(Qt::Key_Return);
        },
        Level());
    row("Escape", [](auto &learner) { learner.pressKey(Qt::Key_Escape); }, std::nullopt);
    row(
        "a press beside it",
        [](auto &learner) { QTest::mouseClick(&learner.window, Qt::LeftButton, {}, {600, 60}); },
        std::nullopt);
}

static Task<> choose(Router &router, std::shared_ptr<std::optional<std::optional<Level>>> answer) {
    *answer = co_await pickOption<Level>(router, "Level", levels, 5);
}

void TestSheets::returnsSelection() {
    QFETCH(std::function<void(Learner &)>, doing);
    QFETCH(std::optional<Level>, answer);
    const auto given = std::make_shared<std::optional<std::optional<Level>>>();
    choose(learner->app->router, given).detach();
    doing(*learner);
    QTRY_VERIFY(given->has_value());
    QVERIFY(**given == answer);
    QTRY_VERIFY(!learner->find("n5"));
}

void TestSheets::closesInPlace() {
    learner->app->kit.appearance.setSystem({});  // with animations
    learner->app->router.go("/settings/about");
    pickOption<Level>(learner->app->router, "Level", levels, 5).detach();
    const double left = boxAround("n5", 640).left();
    learner->app->router.pop();
    learner->app->router.pop();
    QCOMPARE(boxAround("n5", 640).left(), left);
    learner->app->kit.appearance.setSystem({.reducedMotion = true});
    QTRY_VERIFY(!learner->find("n5"));
}

void TestSheets::closesWhenDraggedDown() {
    const auto pull = [&](int distance) {
        const QPoint handle(672, int(boxAround("n5", 640).top()) + 14);
        QTest::mousePress(&learner->window, Qt::LeftButton, {}, handle);
        for (int y = 0; y <= distance; y += 15)
            QTest::mouseMove(&learner->window, handle + QPoint(0, y));
        QTest::mouseRelease(&learner->window, Qt::LeftButton, {}, handle + QPoint(0, distance));
    };
    pickOption<Level>(learner->app->router, "Level", levels, 5).detach();
    const QRectF before = boxAround("n5", 640);
    pull(45);
    QTRY_COMPARE(boxAround("n5", 640), before);
    pull(150);
    QTRY_VERIFY(!learner->find("n5"));
}

void TestSheets::trapsFocus() {
    for (const Qt::Key key : {Qt::Key_Tab, Qt::Key_Backtab}) {
        pickOption<Level>(learner->app->router, "Level", levels, 5).detach();
        // as when the clicked button is disabled
        learner->window.activeFocusItem()->setFocus(false);
        for (int i = 0; i < 4; ++i) {
            learner->pressKey(key);
            QVERIFY(QStringList({"none", "n5", "n4"})
                    .contains(learner->window.activeFocusItem()->objectName()));
        }
        learner->pressKey(Qt::Key_Escape);

        learner->app->router
            .ask("Kit/InfoPopover",
                {{"anchor", QPointF(300, 200)}, {"text", "Nothing to press."}, {"textKey", "why"}})
            .detach();
        learner->pressKey(key);
        learner->pressKey(Qt::Key_Escape);
        QTRY_VERIFY(!learner->find("why"));
    }
}

/// Also when only its buttons can have the focus.
void TestSheets::trapsAssistiveTechnology() {
    const ScreenReader reader;
    const auto reads = [&](const QString &text) {
        return reader.read(learner->window).split('\n').contains(text);
    };
    const QString title = learner->textOf("words-add-button");
    auto *add = QAccessible::queryAccessibleInterface(learner->find("words-add-button"));
    const auto press = [&] {
        add->actionInterface()->doAction(QAccessibleActionInterface::pressAction());
    };
    const PageStack &pages = *learner->app->router.root();
    QVERIFY(reads(title) && !reads("N5"));
    pickOption<Level>(learner->app->router, "Level", levels, 5).detach();
    QVERIFY(!reads(title) && reads("N5"));
    press();
    QCOMPARE(pages.depth(), 2);
    learner->pressKey(Qt::Key_Escape);
    QVERIFY(reads(title) && !reads("N5"));
    press();
    press();
    QCOMPARE(pages.depth(), 2);
}

void TestSheets::scrollsByKeyboard() {
    learner->resize({900, 500});
    learner->app->router.ask("Ai/ConsentSheet", {{"model", "M"}, {"scanModel", "S"}}).detach();
    QVERIFY(learner->sees("openai-consent-agree"));
    QQuickItem *sheet = learner->find("openai-consent-agree"), *text = nullptr;
    while (!sheet->inherits("FocusTrap")) sheet = sheet->parentItem();
    for (QList<QQuickItem *> items{sheet}; !text; items += items.takeFirst()->childItems())
        if (items.first()->inherits("QQuickFlickable")) text = items.first();
    QCOMPARE(text->property("contentY"), 0);
    learner->pressKey(Qt::Key_PageDown);
    QVERIFY(text->property("contentY").toReal() > 100);
    learner->pressKey(Qt::Key_Escape);
}

void TestSheets::appliesSelectedSetting() {
    learner->press("desktop-navigation-4");
    learner->press("settings-language-row");
    learner->press("settings-language-en");
    QTRY_COMPARE(learner->textOf("desktop-navigation-0"), "Words");
    learner->press("settings-language-row");
    learner->press("settings-language-ko");
    QTRY_COMPARE(learner->textOf("desktop-navigation-0"), "단어");
}

void TestSheets::doubleClickOpensOneSheet() {
    const QPoint beside = learner->press("desktop-navigation-0");
    learner->press("desktop-navigation-4");
    learner->pressTwice("settings-language-row");
    QVERIFY(learner->find("settings-language-en"));

    for (int click = 0; click < 2; ++click) {
        QTest::mouseClick(&learner->window, Qt::LeftButton, {}, beside);
        QTest::qWait(200);  // longer than the sheet needs to close
    }
    QVERIFY(!learner->find("settings-language-en"));
    QCOMPARE(learner->location(), "/settings");
}

void TestSheets::popoverStaysInWindow_data() {
    QTest::addColumn<QPointF>("anchor");
    QTest::addColumn<QPointF>("corner");  // nearest corner of the card
    QTest::addColumn<bool>("above");
    QTest::newRow("below") << QPointF(300, 200) << QPointF(300, 208) << false;
    QTest::newRow("above, near the lower edge") << QPointF(300, 790) << QPointF(300, 782) << true;
    QTest::newRow("moved away from the right edge")
        << QPointF(1100, 200) << QPointF(1120 - 280 - 8, 208) << false;
    QTest::newRow("moved away from the left edge") << QPointF(2, 200) << QPointF(8, 208) << false;
}

void TestSheets::popoverStaysInWindow() {
    QFETCH(QPointF, anchor);
    QFETCH(QPointF, corner);
    QFETCH(bool, above);
    learner->app->router
        .ask("Kit/InfoPopover",
            {{"anchor", anchor}, {"text", "Why this is so."}, {"textKey", "why"}})
        .detach();
    const QRectF box = boxAround("why", 280);
    QCOMPARE(above ? box.bottomLeft() : box.topLeft(), corner);
    QTest::mouseClick(&learner->window, Qt::LeftButton, {}, box.center().toPoint());
    QVERIFY(learner->find("why"));
    QTest::mouseClick(&learner->window, Qt::LeftButton, {}, {600, 400});
    QTRY_VERIFY(!learner->find("why"));
}

void TestSheets::longPopoverScrollsByKeyboard() {
    learner->app->router
        .ask("Kit/InfoPopover",
            {{"anchor", QPointF(300, 200)}, {"text", QString("Why? ").repeated(1000)},
                {"textKey", "why"}})
        .detach();
    QVERIFY(learner->sees("why"));
    const auto top = [&] { return learner->find("why")->mapToScene({}).y(); };
    const qreal before = top();
    learner->pressKey(Qt::Key_PageDown);
    QVERIFY(top() < before);
    learner->pressKey(Qt::Key_Escape);
    QTRY_VERIFY(!learner->find("why"));
}

QTEST_MAIN(TestSheets)
#include "test_sheets.moc"
