#include "assistive_technology.h"
#include "core/list_view_model.h"
#include "native/held_key_filter.h"
#include "stage.h"

class TestControls : public QObject {
    Q_OBJECT
private slots:
    void init() { failOnWarnings(); }
    void ignoresDoubleClick_data();
    void ignoresDoubleClick();
    void heldKeyPressesOnce_data();
    void heldKeyPressesOnce();
    void buttonThatHasAppearedIgnoresDoubleClick();
    void onlyKeyboardShowsFocusRing();
    void includesPreedit();
    void enterAndTabMoveThroughForm();
    void enterMovesToField();
    void togglesHiddenText();
    void selectedLevelStays();
    void formScrollsOnlyWhenNeeded();
    void arrowKeysMoveThroughList();
    void arrowKeysPassDisabledRows();
    void tabGoesOnWhereThePageKeysLead();
    void downKeyMovesFromToolsToContent();
    void arrowKeysMoveBetweenButtons();
    void quickArrowKeysSkipNoRow();
    void tabEntersListAtVisibleRow();
    void listAsksForMoreWhenItAppears();
    void tabStopsOnceInList();
    void focusStaysInSight();
    void pageKeysTakeFocusAlong();
    void pageKeysTakeFocusToVisibleButton();
    void pageKeysScroll();
    void wheelScrollsByLines();
    void clickDoesNotScroll();
    void readOnlyButtonIsText();
    void iconButtonGrowsWithText();
    void unfoldedRowStaysInSight_data();
    void unfoldedRowStaysInSight();
    void disablingButtonMovesNothing();
    void enablingRowAgainMovesNothing();
    void closingDialogIgnoresPresses();
    void disclosureKeepsUserState();
    void sessionShowsProgress_data();
    void sessionShowsProgress();
    void cardNavigationRespectsEnds();
    void oldThemeFadesOut();
};

void TestControls::ignoresDoubleClick_data() {
    QTest::addColumn<QByteArray>("settings");
    QTest::addColumn<std::function<void(Stage &)>>("doing");
    QTest::addColumn<QString>("log");
    const auto key = [](Qt::Key key) {
        return [=](Stage &stage) { QTest::keyClick(&stage.window, key); };
    };
    const auto row = [](const char *name, const char *settings, std::function<void(Stage &)> doing,
                         const char *log) {
        QTest::newRow(name) << QByteArray(settings) << doing << QString(log);
    };
    row("pointer", "", [](Stage &stage) { stage.press("button"); }, "x");
    row("Space", "", key(Qt::Key_Space), "x");
    row("Return", "", key(Qt::Key_Return), "x");
    row("Enter of the number pad", "", key(Qt::Key_Enter), "x");
    const auto clickQuickly = [](Stage &stage) {
        for (int i = 0; i < 7; ++i) {
            stage.press("button");
            QTest::lastMouseTimestamp -= QTest::mouseDoubleClickInterval - 100;
        }
        QTest::lastMouseTimestamp += QTest::mouseDoubleClickInterval;
        stage.press("button");
    };
    row("clicked quickly", "", clickQuickly, "xx");
    row("clicked quickly where each click counts", "repeats: true", clickQuickly, "xxxxxxxx");
    row(
        "clicked again with a shaking hand after its meaning has changed",
        "subject: 'after ' + log",
        [](Stage &stage) {
            stage.press("button");
            const QPoint place = stage.middleOf("button");
            QTest::mousePress(&stage.window, Qt::LeftButton, {}, place);
            QTest::mouseMove(&stage.window, place + QPoint(1, 1));
            QTest::mouseRelease(&stage.window, Qt::LeftButton, {}, place + QPoint(1, 1));
        },
        "x");
    row(
        "pressed again slowly after its meaning has changed", "subject: 'after ' + log",
        [](Stage &stage) {
            stage.press("button");
            const int slowly = QTest::mouseDoubleClickInterval * 5 / 4;
            QTest::qWait(slowly);
            QTest::lastMouseTimestamp += slowly;
            stage.press("button");
        },
        "x");
    row(
        "held down", "",
        [](Stage &stage) {
            for (bool again : {false, true, true}) {
                QKeyEvent press(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier, "\r", again);
                QCoreApplication::sendEvent(&stage.window, &press);
            }
        },
        "x");
    row(
        "busy", "busy: true",
        [](Stage &stage) {
            stage.press("button");
            QTest::keyClick(&stage.window, Qt::Key_Return);
            QTest::keyClick(&stage.window, Qt::Key_Space);
            QVERIFY(stage.item->hasActiveFocus());
        },
        "");
    row(
        "busy while all around it was disabled", "",
        [](Stage &stage) {
            for (const auto &[of, property, value] :
                {std::tuple(stage.item->parentItem(), "enabled", false),
                    {stage.item.get(), "busy", true}, {stage.item->parentItem(), "enabled", true},
                    {stage.item.get(), "busy", false}})
                of->setProperty(property, value);
            stage.press("button");
        },
        "x");
    row(
        "pressed and let go elsewhere", "",
        [](Stage &stage) {
            QTest::mousePress(&stage.window, Qt::LeftButton, {}, stage.middleOf("button"));
            QTest::mouseMove(&stage.window, {590, 390});
            QTest::mouseRelease(&stage.window, Qt::LeftButton, {}, {590, 390});
        },
        "");
}

void TestControls::ignoresDoubleClick() {
    QFETCH(QByteArray, settings);
    QFETCH(std::function<void(Stage &)>, doing);
    Stage stage(
        "QueltaButton { property string log; objectName: 'button'; focus: true; text: 'Go'; "
        "onClicked: log += 'x'; " +
        settings + " }");
    doing(stage);
    QTEST(stage.log(), "log");
}

void TestControls::heldKeyPressesOnce_data() {
    QTest::addColumn<Qt::Key>("key");
    QTest::addColumn<bool>("isRead");
    QTest::newRow("Return") << Qt::Key_Return << false;
    QTest::newRow("Space") << Qt::Key_Space << false;
    QTest::newRow("with a screen reader") << Qt::Key_Return << true;
}

/// As X11 reports it: only the second repetition is marked. The first press moves the focus on.
void TestControls::heldKeyPressesOnce() {
    QFETCH(Qt::Key, key);
    Stage stage(R"(Item { id: place; property string log
        QueltaButton { objectName: "first"; text: "A"; onClicked: { place.log += "a"; second.forceActiveFocus() } }
        QueltaButton { id: second; text: "B"; onClicked: place.log += "b" } })");
    stage.find("first")->forceActiveFocus(Qt::TabFocusReason);
    const HeldKeyFilter filter(nullptr);
    ScreenReaderFilter reader;
    QFETCH(bool, isRead);
    if (isRead) qApp->installEventFilter(&reader);
    const auto send = [&](QEvent::Type type, quint64 time, bool isMarked) {
        QKeyEvent event(type, key, Qt::NoModifier, " ", isMarked);
        event.setTimestamp(time);
        QCoreApplication::sendEvent(&stage.window, &event);
    };
    send(QEvent::KeyPress, 1000, false);
    for (const quint64 time : {1700, 1740, 1780, 1820}) {
        QTest::qWait(QTest::mouseDoubleClickInterval / 2);
        for (const auto type : {QEvent::KeyRelease, QEvent::KeyPress})
            send(type, time, time == 1740);
    }
    send(QEvent::KeyRelease, 1850, false);
    QCoreApplication::processEvents();
    QCOMPARE(stage.log(), "a");
    for (int i = 0; i < 2; ++i)
        for (const auto type : {QEvent::KeyPress, QEvent::KeyRelease})
            send(type, 3000 + 100 * i, false);
    QTRY_COMPARE(stage.log(), "abb");
}

void TestControls::buttonThatHasAppearedIgnoresDoubleClick() {
    for (const auto &[wait, log] : {std::pair(300, "a"), {500, "ab"}}) {
        Stage stage(R"(Item { id: place; property string log
            QueltaButton { objectName: "first"; text: "A"; visible: !place.log; onClicked: place.log = "a" }
            QueltaButton { objectName: "second"; text: "B"; visible: place.log; onClicked: place.log += "b" } })");
        stage.press("first");
        QTest::lastMouseTimestamp += wait - QTest::mouseDoubleClickInterval;
        const QPoint shaking(6, 0);  // so far that Qt takes it for two clicks
        QTest::mouseClick(&stage.window, Qt::LeftButton, {}, stage.middleOf("second") + shaking);
        QCOMPARE(stage.log(), log);
    }
}

void TestControls::onlyKeyboardShowsFocusRing() {
    Stage stage(
        "Row { QueltaButton { objectName: 'one'; text: 'One'; onClicked: two.forceActiveFocus() } "
        "QueltaButton { id: two; objectName: 'two'; text: 'Two' } }");
    const auto ringed = [&](const char *key) {
        return stage.find(key)->hasActiveFocus() && stage.find(key)->property("ringed").toBool();
    };
    stage.press("two");
    QVERIFY(!ringed("two"));
    QTest::keyClick(&stage.window, Qt::Key_Space);
    QVERIFY(ringed("two"));
    QTest::keyClick(&stage.window, Qt::Key_Backtab);
    QVERIFY(ringed("one"));
    stage.find("two")->setProperty("busy", true);
    QTest::keyClick(&stage.window, Qt::Key_Return);
    stage.find("two")->setProperty("busy", false);
    QVERIFY(ringed("two"));  // enabled, and focused by the keyboard
    stage.press("one");
    QVERIFY(stage.find("two")->hasActiveFocus() && !ringed("two"));
}

void TestControls::includesPreedit() {
    Stage stage("QueltaField { objectName: 'field'; width: 300; focus: true; text: '단어' }");
    QQuickItem *field = stage.find("field");
    const auto typed = [&] { return field->property("typed").toString(); };
    QTest::keyClick(&stage.window, Qt::Key_Home);
    stage.compose("새");
    QCOMPARE(typed(), "새단어");
    QCOMPARE(field->property("text").toString(), "단어");
    stage.compose("로", "새");
    QCOMPARE(typed(), "새로단어");
    stage.compose({}, "로");
    QCOMPARE(typed(), "새로단어");
    QCOMPARE(field->property("text").toString(), "새로단어");
}

void TestControls::enterAndTabMoveThroughForm() {
    Stage stage(
        "Column { id: form; property string log; width: 300\n"
        "AuthTextField { fieldKey: 'first'; movesOn: true; obscured: true; toggleable: true; "
        "focus: true }\n"
        "AuthTextField { fieldKey: 'password'; obscured: true; toggleable: true; onSubmitted: "
        "form.log += text } }");
    for (const auto key : {Qt::Key_Return, Qt::Key_Tab}) {
        stage.find("first")->forceActiveFocus();
        QTest::keyClick(&stage.window, key);
        QVERIFY(stage.find("password")->hasActiveFocus());
    }
    QTest::keyClick(&stage.window, Qt::Key_A);
    QTest::keyClick(&stage.window, Qt::Key_Return);
    QCOMPARE(stage.log(), "a");
}

/// Rather than to the button before it, which the next Enter would press. Behind the last field, it
/// moves to what follows.
void TestControls::enterMovesToField() {
    Stage stage(
        "Column { width: 300; AuthTextField { fieldKey: 'first'; movesOn: true; focus: true }\n"
        "TagInput { fieldKey: 'tags'; tags: ['travel'] }\n"
        "AuthTextField { fieldKey: 'last'; movesOn: true }\n"
        "QueltaButton { objectName: 'level' } }");
    for (const auto &[from, to] : {std::pair{"first", "tags"}, {"last", "level"}}) {
        stage.find(from)->forceActiveFocus();
        QTest::keyClick(&stage.window, Qt::Key_Return);
        QVERIFY2(stage.find(to)->hasActiveFocus(), to);
    }
}

void TestControls::togglesHiddenText() {
    Stage stage(
        "AuthTextField { width: 300; fieldKey: 'field'; toggleKey: 'toggle'; obscured: true; "
        "toggleable: true; text: 'kotoba42' }");
    const auto shown = [&] { return stage.find("field")->property("displayText").toString(); };
    QVERIFY(!shown().contains("kotoba42"));
    stage.press("toggle");
    stage.type("typed on the button");
    QCOMPARE(shown(), "kotoba42");
    stage.find("field")->forceActiveFocus();
    QTest::keyClick(&stage.window, Qt::Key_End);
    QTest::keyClick(&stage.window, Qt::Key_Right);
    QTest::keyClick(&stage.window, Qt::Key_Space);
    QVERIFY(!shown().contains("kotoba42"));
}

void TestControls::selectedLevelStays() {
    Stage stage(
        "JlptSelector { width: 500; keyPrefix: 'my'; level: 3; onChosen: chosen => level = chosen "
        "}");
    const auto current = [&](const QString &key) {
        return stage.find(key)->property("current").toBool();
    };
    stage.press("my-jlpt-3");
    QVERIFY(current("my-jlpt-3"));
    QTest::keyClick(&stage.window, Qt::Key_Left);
    QTest::keyClick(&stage.window, Qt::Key_Space);
    QVERIFY(current("my-jlpt-4") && !current("my-jlpt-3"));
}

void TestControls::formScrollsOnlyWhenNeeded() {
    Stage stage(
        "AuthBottomAnchored { width: 600; height: 400; FlexibleSpacer { objectName: 'spring' }\n"
        "QueltaButton { objectName: 'first'; text: 'First' } Gap { height: 200 } QueltaButton { "
        "objectName: 'last'; text: 'Last' } }");
    const auto bottomOf = [&](const QString &key) {
        return stage.find(key)->mapToScene({0, stage.find(key)->height()}).y();
    };
    QCOMPARE(bottomOf("last"), 400);
    QCOMPARE(stage.find("spring")->height(), 400 - 2 * 44 - 200);

    stage.item->setHeight(200);
    QVERIFY(bottomOf("last") > 200);
    stage.press("first");
    QTest::keyClick(&stage.window, Qt::Key_Tab);
    QVERIFY(stage.find("last")->hasActiveFocus());
    QVERIFY(bottomOf("last") <= 200);  // the focused field is visible
}

void TestControls::arrowKeysMoveThroughList() {
    Stage stage(
        "ScrollList { width: 300; height: 400; model: 100; delegate: NavRow { required property "
        "int index; objectName: index; text: index } }");
    stage.item->setWidth(900);
    stage.find("0")->forceActiveFocus();
    const auto goThrough = [&](int from, int to, Qt::Key key) {
        for (int i = from; i != to; i += to > from ? 1 : -1) {
            stage.window.grabWindow();  // renders a frame
            const QQuickItem *row = stage.window.activeFocusItem();
            QCOMPARE(row->objectName(), QString::number(i));
            const QRectF place =
                row->mapRectToItem(stage.item.get(), {0, 0, row->width(), row->height()});
            // within the column and visible
            QVERIFY2(QRectF(90, 0, 720, 400).contains(place), qPrintable(row->objectName()));
            QTest::keyClick(&stage.window, key);
        }
    };
    goThrough(0, 99, Qt::Key_Down);
    goThrough(99, 0, Qt::Key_Up);
}

/// Such as words that were added already. Otherwise nothing has the focus.
void TestControls::arrowKeysPassDisabledRows() {
    Stage stage(
        "ScrollList { width: 300; height: 400; model: 4; delegate: NavRow { required property int "
        "index; objectName: index; text: index; enabled: index % 2 == 0 } }");
    stage.find("0")->forceActiveFocus();
    for (int presses = 0; presses < 2; ++presses) {
        QTest::keyClick(&stage.window, Qt::Key_Down);
        QCOMPARE(stage.window.activeFocusItem()->objectName(), "2");
    }
}

/// Before the next frame, which creates the rows that come into view.
void TestControls::quickArrowKeysSkipNoRow() {
    Stage stage(
        "ScrollList { width: 300; height: 400; model: 100; delegate: NavRow { required property "
        "int index; objectName: index; text: index } }");
    stage.find("0")->forceActiveFocus();
    for (int i = 1; i < 100; ++i) {
        QTest::sendKeyEvent(
            QTest::Click, &stage.window, Qt::Key_Down, QString(), Qt::NoModifier, 0);
        QCOMPARE(stage.window.activeFocusItem()->objectName(), QString::number(i));
    }
}

void TestControls::tabEntersListAtVisibleRow() {
    Stage stage(
        "Column { width: 800; QueltaButton { objectName: 'before' }\n"
        "ScrollList { objectName: 'list'; width: 800; height: 400; model: 100; delegate: NavRow { "
        "required property int index; objectName: index; text: index } }\n"
        "QueltaButton { objectName: 'after' } }");
    const auto leads = [&](const char *from, Qt::Key key, const char *to) {
        stage.find(from)->forceActiveFocus();
        stage.find("list")->setProperty("contentY", 50 * 62);
        stage.window.grabWindow();
        QTest::keyClick(&stage.window, key);
        return waitUntil([&] { return stage.window.activeFocusItem()->objectName() == to; }) &&
            std::abs(stage.find("list")->property("contentY").toInt() - 50 * 62) <= 24;
    };
    stage.find("list")->setProperty("contentY", 47 * 62);
    QVERIFY(leads("before", Qt::Key_Tab, "50"));
    QVERIFY(leads("after", Qt::Key_Backtab, "50"));
    QTest::keyClick(&stage.window, Qt::Key_PageDown);
    QVERIFY(stage.window.activeFocusItem()->objectName().toInt() > 55);
}

/// Its rows have arrived while a skeleton covered it, and all of them are filtered out.
void TestControls::listAsksForMoreWhenItAppears() {
    struct : ListViewModel {
        int asked = 0;
        RowModel *rows() override { return nullptr; }
        bool empty() const override { return false; }
        void fetchMore() override { ++asked; }
        void fetchRest() override { fetchMore(); }
    } source;
    Stage stage("ScrollList { width: 300; height: 400; visible: false }");
    stage.item->setProperty("source", QVariant::fromValue<ListViewModel *>(&source));
    emit source.changed();
    stage.window.grabWindow();
    QCoreApplication::processEvents();
    QCOMPARE(source.asked, 0);
    stage.item->setVisible(true);
    QTRY_VERIFY(source.asked > 0);
}

void TestControls::tabStopsOnceInList() {
    Stage stage(
        "Column { width: 800; QueltaButton { objectName: 'before' }\n"
        "ScrollList { objectName: 'list'; width: 800; height: 400; model: 30\n"
        "header: QueltaButton { objectName: 'header' }\n"
        "delegate: Row { id: row; required property int index; width: 800; height: 60\n"
        "QueltaButton { objectName: 'open' + row.index }\n"
        "QueltaButton { objectName: 'play' + row.index } } }\n"
        "QueltaButton { objectName: 'after' } }");
    stage.find("before")->forceActiveFocus();
    QStringList way;
    const auto press = [&](Qt::Key key, int times) {
        for (int i = 0; i < times; ++i) {
            QTest::keyClick(&stage.window, key);
            way += stage.window.activeFocusItem()->objectName();
        }
    };
    press(Qt::Key_Tab, 3);
    press(Qt::Key_Down, 2);
    press(Qt::Key_Tab, 2);
    press(Qt::Key_Backtab, 4);
    QMetaObject::invokeMethod(stage.find("list"), "startOver");
    press(Qt::Key_Tab, 2);
    QCOMPARE(way.join(' '),
        "header open0 play0 open1 open2 play2 after play2 open2 header before header open0");
}

/// The list destroys rows that are far away.
void TestControls::pageKeysTakeFocusAlong() {
    Stage stage(
        "ScrollList { width: 600; height: 800; model: 100; delegate: NavRow { required property "
        "int index; objectName: index; text: index } }");
    stage.find("0")->forceActiveFocus();
    QStringList rows;
    for (const Qt::Key key : {Qt::Key_PageDown, Qt::Key_PageDown, Qt::Key_PageUp, Qt::Key_End,
             Qt::Key_PageUp, Qt::Key_Home}) {
        QTest::keyClick(&stage.window, key);
        rows += stage.window.activeFocusItem()->objectName();
    }
    QCOMPARE(rows.join(' '), "12 24 23 99 87 0");
}

/// Also where all rows are created, as in the settings and in a list of choices.
void TestControls::pageKeysTakeFocusToVisibleButton() {
    Stage stage(
        "ScrollColumn { width: 600; height: 400; Repeater { model: 40; PickerSheetRow { required "
        "property int index; objectName: index; text: index } } }");
    stage.find("0")->forceActiveFocus();
    const auto *view = stage.item.get();
    for (const auto &[key, first, last] : {std::tuple(Qt::Key_PageDown, 7, 9),
             {Qt::Key_End, 39, 39}, {Qt::Key_PageUp, 30, 33}, {Qt::Key_Home, 0, 0}}) {
        QTest::keyClick(&stage.window, key);
        const auto *row = stage.window.activeFocusItem();
        const int place = row->objectName().toInt();
        QVERIFY2(place >= first && place <= last, qPrintable(row->objectName()));
        QVERIFY(QRectF(0, 0, 600, 400)
                .contains(row->mapRectToItem(view, {0, 0, row->width(), row->height()})));
    }
}

/// Also from a text, which somebody has clicked.
void TestControls::tabGoesOnWhereThePageKeysLead() {
    Stage stage(
        "ScrollArea { width: 600; height: 400; contentHeight: column.height; Column { id: column; "
        "Repeater { model: 9; Column { id: part; required property int index; QueltaButton { "
        "objectName: part.index; text: part.index } TextEdit { objectName: 'text' + part.index; "
        "readOnly: true; height: 300; text: 'A text' } } } } }");
    for (const char *from : {"8", "text7"}) {
        QStringList way;
        stage.find(from)->forceActiveFocus();
        for (const Qt::Key key : {Qt::Key_Home, Qt::Key_Tab, Qt::Key_Tab, Qt::Key_PageDown,
                 Qt::Key_PageDown, Qt::Key_Tab}) {
            QTest::keyClick(&stage.window, key);
            if (key == Qt::Key_Tab) way += stage.window.activeFocusItem()->objectName();
        }
        QCOMPARE(way.join(' '), "0 1 3");
    }
}

void TestControls::downKeyMovesFromToolsToContent() {
    Stage stage(
        "QueltaPage { width: 800; height: 400; tools: QueltaSearchField { fieldKey: 'search' }\n"
        "QueltaButton { objectName: 'found' } }");
    stage.press("search");
    QTest::keyClick(&stage.window, Qt::Key_Down);
    QVERIFY(stage.find("found")->hasActiveFocus());
    QTest::keyClick(&stage.window, Qt::Key_Up);
    QVERIFY(stage.find("search")->hasActiveFocus());
}

void TestControls::arrowKeysMoveBetweenButtons() {
    Stage stage(
        "ScrollColumn { width: 600; height: 400\n"
        "SettingsRow { objectName: 'above'; text: 'Above' }\n"
        "Grid { columns: 3; spacing: -1; Repeater { model: 6; QueltaButton { required property int "
        "index; objectName: index; width: 100; text: index } } }\n"
        "Gap { height: 300 } SettingsRow { objectName: 'far'; text: 'Far' } }");
    stage.find("above")->forceActiveFocus();
    const auto leads = [&](Qt::Key key) {
        QTest::keyClick(&stage.window, key);
        return stage.window.activeFocusItem()->objectName();
    };
    QStringList way;
    for (const Qt::Key key : {Qt::Key_Down, Qt::Key_Right, Qt::Key_Down, Qt::Key_Left, Qt::Key_Left,
             Qt::Key_Up, Qt::Key_Up, Qt::Key_Up})
        way += leads(key);
    QCOMPARE(way.join(' '), "0 1 4 3 3 0 above above");  // the buttons are adjacent
    leads(Qt::Key_Down);
    leads(Qt::Key_Down);
    QCOMPARE(leads(Qt::Key_Down), "3");  // the content between must be read first
    QCOMPARE(stage.item->property("contentY").toInt(), 48);
}

void TestControls::pageKeysScroll() {
    Stage stage(
        "ScrollColumn { width: 600; height: 400; Gap { height: 1000 } QueltaButton { objectName: "
        "'last' } }");
    stage.item->forceActiveFocus();
    for (const auto &[key, top] : {std::pair(Qt::Key_PageDown, 352), {Qt::Key_End, 644},
             {Qt::Key_Down, 644}, {Qt::Key_Up, 596}, {Qt::Key_PageUp, 244}, {Qt::Key_Home, 0}}) {
        QTest::keyClick(&stage.window, key);
        QCOMPARE(stage.item->property("contentY").toInt(), top);
    }
}

/// At any speed.
void TestControls::wheelScrollsByLines() {
    Stage stage("ScrollArea { width: 500; height: 300; contentHeight: 800 }");
    ulong time = 1000;
    const auto turn = [&](int way, int pause) {
        QWheelEvent event({100, 100}, {100, 100}, {}, {0, way}, Qt::NoButton, Qt::NoModifier,
            Qt::NoScrollPhase, false);
        event.setTimestamp(time += pause);
        QCoreApplication::sendEvent(&stage.window, &event);
        return stage.item->property("contentY").toInt();
    };
    for (const auto &[way, pause, top] : {std::tuple(-120, 10, 72), {-120, 10, 144},
             {-120, 500, 216}, {-60, 5, 252}, {120, 5, 180}, {-720, 5, 500}, {-120, 5, 500}})
        QCOMPARE(turn(way, pause), top);
}

/// Up to the size that all layouts have room for.
void TestControls::iconButtonGrowsWithText() {
    Stage stage(
        "QueltaButton { kind: QueltaButton.GhostCompact; size: 24; icon { name: 'info'; width: 16 "
        "} }");
    for (const auto &[scale, size, icon] :
        {std::tuple(1.0, 24, 16), {1.25, 30, 20}, {3.0, 32, 24}}) {
        stage.kit.appearance.setSystem({.reducedMotion = true, .textScale = scale});
        QCOMPARE(stage.item->implicitWidth(), size);
        QCOMPARE(stage.item->property("iconSize").toInt(), icon);
    }
}

/// Controls that are focused by a click don't scroll.
void TestControls::clickDoesNotScroll() {
    Stage stage(
        "ScrollColumn { width: 600; height: 400; Gap { height: 200 } TextEdit { objectName: "
        "'long'; width: 500; height: 1000 } QueltaButton { objectName: 'last' } }");
    const auto top = [&] { return stage.item->property("contentY").toInt(); };
    QTest::mouseClick(&stage.window, Qt::LeftButton, {}, {100, 300});
    QVERIFY(stage.find("long")->hasActiveFocus());
    QCOMPARE(top(), 0);
    stage.find("last")->forceActiveFocus();
    QVERIFY(top() > 800);
}

/// Screen readers get to it by the arrow keys, but nothing can press it.
void TestControls::readOnlyButtonIsText() {
    Stage stage(
        "ScrollColumn { property string log; width: 600; height: 400; SettingsRow { objectName: "
        "'row'; text: 'Cards'; value: '70%'; leads: false; onClicked: log += 'x' } }");
    stage.item->forceActiveFocus();
    const ScreenReader reader;
    QTest::keyClick(&stage.window, Qt::Key_Down);
    QQuickItem *row = stage.find("row");
    QVERIFY(row->hasActiveFocus());
    QCOMPARE(QAccessible::queryAccessibleInterface(row)->role(), QAccessible::StaticText);
    for (const auto key : {Qt::Key_Space, Qt::Key_Return}) QTest::keyClick(&stage.window, key);
    stage.press("row");
    QCOMPARE(stage.log(), "");
}

void TestControls::unfoldedRowStaysInSight_data() {
    QTest::addColumn<QByteArray>("view");
    QTest::newRow("which is a button") << QByteArray(
        "ScrollColumn { width: 600; height: 400; Gap { height: 300 } Pressable { objectName: "
        "'row'; text: 'Example'; height: 50; onClicked: height = 150 } Gap { height: 300 } }");
    QTest::newRow("by the button inside") << QByteArray(
        "ScrollList { width: 600; height: 400; model: 20; delegate: Item { required property int "
        "index; objectName: index === 4 ? 'row' : ''; width: 500; height: 70; Pressable { width: "
        "50; height: 50; text: 'Show'; onClicked: parent.height = 150 } } }");
}

void TestControls::unfoldedRowStaysInSight() {
    QFETCH(const QByteArray, view);
    Stage stage(view);
    stage.window.grabWindow();
    QQuickItem *row = stage.find("row");
    QQuickItem *button = row->activeFocusOnTab() ? row : row->childItems()[0];
    button->forceActiveFocus(Qt::TabFocusReason);
    QTest::keyClick(&stage.window, Qt::Key_Return);
    QCOMPARE(row->height(), 150.0);
    QVERIFY(stage.item->contains(row->mapToItem(stage.item.get(), {0, row->height()})));
}

void TestControls::disablingButtonMovesNothing() {
    Stage stage(
        "ScrollColumn { width: 600; height: 400; Gap { height: 300 } FocusScope { width: "
        "600; height: 1000; QueltaButton { objectName: 'once'; y: 300; onClicked: enabled "
        "= false } } }");
    stage.item->setProperty("contentY", 400);
    stage.press("once");
    QVERIFY(!stage.find("once")->isEnabled());
    QCOMPARE(stage.item->property("contentY").toInt(), 400);
}

/// As when search results disappear above it. Nothing moves if it was scrolled away.
void TestControls::focusStaysInSight() {
    Stage stage(
        "ScrollColumn { width: 600; height: 400; Gap { objectName: 'results'; height: 1500 } "
        "QueltaField { objectName: 'field'; width: 100 } Gap { height: 2000 } }");
    stage.window.grabWindow();
    const auto top = [&] { return stage.item->property("contentY").toInt(); };
    const auto resize = [&](int height) {
        stage.find("results")->setHeight(height);
        stage.window.grabWindow();
        const QRectF field = stage.find("field")->mapRectToItem(
            stage.item.get(), stage.find("field")->boundingRect());
        return field.top() >= 0 && field.bottom() <= 400;
    };
    stage.find("field")->forceActiveFocus();
    QVERIFY(resize(100));
    QVERIFY(resize(1500));
    stage.item->setProperty("contentY", 0);
    QVERIFY(!resize(1000));
    QCOMPARE(top(), 0);
}

/// A row is disabled while it saves, for example.
void TestControls::enablingRowAgainMovesNothing() {
    Stage stage(
        "ScrollList { width: 600; height: 400; model: 20; delegate: CardRow { required property "
        "int index; objectName: 'row' + index; width: ListView.view.contentWidth; height: 70; "
        "text: 'Word' } }");
    stage.window.grabWindow();
    const auto top = [&] { return stage.item->property("contentY").toInt(); };
    const int before = top();
    QQuickItem *row = stage.find("row5");
    QTest::mouseClick(&stage.window, Qt::LeftButton, {}, QPoint(300, 399));  // partly visible
    QVERIFY(row->hasActiveFocus());
    for (const bool enabled : {false, true}) {
        row->setEnabled(enabled);
        QCOMPARE(row->hasActiveFocus(), enabled);
        QTest::qWait(100);
        QCOMPARE(top(), before);
    }
    QTest::keyClick(&stage.window, Qt::Key_Down);
    QVERIFY(stage.find("row6")->hasActiveFocus());
    QVERIFY(top() > before);
}

void TestControls::closingDialogIgnoresPresses() {
    Stage stage(
        "ConfirmDialog { property string log; width: 600; height: 400; onAccepted: { log += 'x'; "
        "leaving = true } }");
    stage.kit.appearance.setSystem({});
    stage.press("quelta-confirm-accept");
    QVERIFY(stage.find("quelta-confirm-accept")->isEnabled());  // with the same appearance
    stage.press("quelta-confirm-accept");
    QCOMPARE(stage.log(), "x");
}

void TestControls::disclosureKeepsUserState() {
    Stage stage(
        "Column { property bool wanted: true; width: 300\n"
        "AdvancedDisclosure { controlKey: 'more'; title: 'More'; initiallyOpen: parent.wanted; "
        "Label { objectName: 'content'; text: 'Rare' } } }");
    const auto open = [&] { return stage.find("content")->isVisible(); };
    QVERIFY(open());
    stage.item->setProperty("wanted", false);
    QVERIFY(open());
    stage.press("more");
    QVERIFY(!open());
    stage.item->setProperty("wanted", true);
    QVERIFY(!open());
    stage.press("more");
    QVERIFY(open());
}

void TestControls::sessionShowsProgress_data() {
    QTest::addColumn<QByteArray>("progress");
    QTest::addColumn<bool>("counted");
    QTest::addColumn<double>("filled");
    QTest::newRow("under way") << QByteArray("position: 3; total: 12") << true << 0.25;
    QTest::newRow("not begun") << QByteArray("total: 12") << false << 0.0;
    QTest::newRow("without cards") << QByteArray("position: 1; total: 0") << true << 0.0;
}

void TestControls::sessionShowsProgress() {
    QFETCH(QByteArray, progress);
    Stage stage("SessionHeader { width: 400; title: 'Quiz'; " + progress + " }");
    QTEST(stage.find("session-header-progress-chip")->isVisible(), "counted");
    QTEST(stage.find("session-header-progress-bar")->childItems().first()->width() / 400, "filled");
}

void TestControls::cardNavigationRespectsEnds() {
    Stage stage(
        "CardNavFrame { property string log; width: 400; height: 300; hasNext: true; onPrevious: "
        "log += '<'; onNext: log += '>' }");
    stage.press("quiz-prev-card");
    stage.press("quiz-next-card");
    QCOMPARE(stage.log(), ">");
    stage.item->setProperty("hasPrevious", true);
    stage.press("quiz-prev-card");
    QCOMPARE(stage.log(), "><");
}

void TestControls::oldThemeFadesOut() {
    Stage stage(
        "Item { width: 600; height: 400; Rectangle { anchors.fill: parent; color: Theme.surface } "
        "ThemeFade { anchors.fill: parent; appearance: Appearance } }");
    const auto lightness = [&] {
        return stage.window.grabWindow().pixelColor(300, 200).lightness();
    };
    stage.kit.appearance.setSystem({});
    const int light = lightness();
    stage.kit.appearance.setMode(Appearance::Dark);
    QVERIFY(lightness() > 200);  // starts with the old theme
    QTRY_VERIFY(lightness() < 20);
    QCOMPARE(light, 255);

    stage.kit.appearance.setSystem({.reducedMotion = true});
    stage.kit.appearance.setMode(Appearance::Light);
    QCOMPARE(lightness(), 255);
}

QTEST_MAIN(TestControls)
#include "test_controls.moc"
