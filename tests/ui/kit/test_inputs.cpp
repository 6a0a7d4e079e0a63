#include "accessible_events.h"
#include "assistive_technology.h"
#include "input_method.h"
#include "stage.h"
#include "viewer.h"

using Doing = std::function<void(Stage &)>;
using Answering = std::function<void(Learner &)>;  // actions on what a control opens

class TestInputs : public QObject {
    Q_OBJECT
private slots:
    void init() { failOnWarnings(); }
    void addsTypedTag_data();
    void addsTypedTag();
    void addsPreeditTag();
    void removesTags();
    void windowChangeKeepsInput();
    void showsSearchOnDemand();
    void showsReadingsByKeyboard();
    void toggleSignalsRequestedValue_data();
    void toggleSignalsRequestedValue();
    void hiddenTextIsNotSelectable();
    void showingThePasswordKeepsTheKeys();
    void describesControlsToScreenReader_data();
    void describesControlsToScreenReader();
    void describesStatesToScreenReader();
    void screenReaderFindsWhatScrollsIntoSight();
    void arrowKeysReadTexts();
    void arrowKeysReadTables();
    void messageOfDialogBelongsToWindow();
    void tagsAreSaid();
    void focusIsToldToScreenReader_data();
    void focusIsToldToScreenReader();
    void openingFieldTellsOnlyItsFocus();
    void hiddenTextIsNotTold();
    void screenReaderActivatesControls_data();
    void screenReaderActivatesControls();
    void screenReaderLeavesFieldByPressingButton();
    void passwordIsHiddenFromScreenReader();
    void messageDescribesField();
    void errorIsSaidAfterTyping();
    void screenReaderClosesSheet();
    void sortsByMenu_data();
    void sortsByMenu();
    void selectsTime_data();
    void selectsTime();
};

static void enter(Stage &stage) { QTest::keyClick(&stage.window, Qt::Key_Return); }

static const QByteArray form = R"(Column {
    id: form
    property var tags: ['one', 'two']
    property string log
    width: 600
    TagInput { objectName: 'box'; fieldKey: 'tag'; hint: 'Add a tag'; maximum: 4; tags: form.tags; onEdited: tags => form.tags = tags }
    QueltaButton { objectName: 'save'; text: 'Save'; onClicked: form.log = form.tags.join(' ') }
})";

void TestInputs::addsTypedTag_data() {
    QTest::addColumn<Doing>("doing");
    QTest::addColumn<QString>("saved");
    const auto row = [](const char *name, Doing doing, const char *saved) {
        QTest::newRow(name) << doing << QString(saved);
    };
    row("Save without Enter", [](Stage &stage) { stage.type("three"); }, "one two three");
    row(
        "Enter",
        [](Stage &stage) {
            stage.type("  three ");
            enter(stage);
            stage.type("four");
        },
        "one two three four");
    row(
        "there already",
        [](Stage &stage) {
            stage.type("one");
            enter(stage);
        },
        "one two");
    row(
        "other letters",
        [](Stage &stage) {
            stage.type("One");
            enter(stage);
        },
        "one two One");
    row(
        "nothing but space",
        [](Stage &stage) {
            stage.type("  ");
            enter(stage);
        },
        "one two");
    row(
        "Enter ends a word",
        [](Stage &stage) {
            InputMethod method;
            method.compose("여행");
            enter(stage);
            QCOMPARE(stage.item->property("tags").toStringList().size(), 2);
            stage.type("지");
            enter(stage);
        },
        "one two 여행지");
}

void TestInputs::addsTypedTag() {
    QFETCH(Doing, doing);
    Stage stage(form);
    stage.press("box");
    doing(stage);
    stage.press("save");
    QTEST(stage.log(), "saved");
    QCOMPARE(stage.find("tag")->property("typed").toString(), "");
}

void TestInputs::addsPreeditTag() {
    Stage stage(form);
    InputMethod method;
    stage.press("box");
    stage.type("日本");
    method.compose("りょこう");
    stage.press("save");
    QCOMPARE(stage.log(), "one two 日本りょこう");
}

void TestInputs::removesTags() {
    Stage stage(form);
    const auto tags = [&] { return stage.item->property("tags").toStringList().join(' '); };
    stage.press("box");
    for (const char *tag : {"three", "four"}) {
        stage.type(tag);
        enter(stage);
    }
    QVERIFY(!stage.find("tag")->isVisible());
    stage.press("box");
    stage.type("more");
    enter(stage);
    QCOMPARE(tags(), "one two three four");
    QTest::keyClick(&stage.window, Qt::Key_Tab);
    QVERIFY(stage.find("tag-input-remove-0")->hasActiveFocus());
    enter(stage);
    QCOMPARE(tags(), "two three four");
    QVERIFY(stage.find("tag")->hasActiveFocus());

    stage.type("fi");
    stage.press("tag-input-remove-2");
    stage.type("ve");
    enter(stage);
    QCOMPARE(tags(), "two three five");
}

void TestInputs::windowChangeKeepsInput() {
    Stage stage(form);
    stage.press("box");
    stage.type("thr");
    QWindow other;
    other.show();
    other.requestActivate();
    QVERIFY(waitUntil([&] { return other.isActive(); }));
    QCOMPARE(stage.item->property("tags").toStringList().size(), 2);
    stage.window.requestActivate();
    QVERIFY(waitUntil([&] { return stage.window.isActive(); }));
    stage.type("ee");
    stage.press("save");
    QCOMPARE(stage.log(), "one two three");
}

void TestInputs::showsSearchOnDemand() {
    Stage stage(
        "QueltaSearchField { property string log; fieldKey: 'search'; focus: true; onSubmitted: "
        "text => log += text + '|'; onCleared: log += 'cleared|' }");
    QVERIFY(!stage.find("search-clear")->isVisible());
    InputMethod method;
    method.compose("日本語");
    enter(stage);
    QCOMPARE(stage.log(), "");
    enter(stage);
    QCOMPARE(stage.log(), "日本語|");
    stage.press("search-clear");
    QCOMPARE(stage.log(), "日本語|cleared|");
    QVERIFY(!stage.find("search-clear")->isVisible());
    QVERIFY(stage.find("search")->hasActiveFocus());
    stage.type("a");
    for (int presses = 0; presses < 2; ++presses) QTest::keyClick(&stage.window, Qt::Key_Escape);
    QCOMPARE(stage.log(), "日本語|cleared|cleared|");
    stage.type("ab");
    for (int presses = 0; presses < 3; ++presses) QTest::keyClick(&stage.window, Qt::Key_Backspace);
    QCOMPARE(stage.log(), "日本語|cleared|cleared|cleared|");
    stage.type("a");
    QTest::keyClick(&stage.window, Qt::Key_A, Qt::ControlModifier);
    method.compose("本");  // replaces the text
    QCOMPARE(stage.log(), "日本語|cleared|cleared|cleared|");
    stage.press("search-submit");
    QCOMPARE(stage.log(), "日本語|cleared|cleared|cleared|本|");
    QVERIFY(stage.find("search")->hasActiveFocus());
}

void TestInputs::showsReadingsByKeyboard() {
    Stage stage(
        "QueltaListToolbar { width: 560; property string log; searchKey: 'search'; showReveal: "
        "true; showSort: "
        "false; revealAnchorId: 'reveal'\n"
        "readingLabel: 'Reading'; meaningLabel: 'Meaning'; onToggleReading: log += 'reading '; "
        "onToggleMeaning: log += 'meaning ' }");
    stage.press("search");
    for (int toggles = 0; toggles < 2; ++toggles) {
        QTest::keyClick(&stage.window, Qt::Key_Tab);
        QTest::keyClick(&stage.window, Qt::Key_Space);
    }
    QCOMPARE(stage.log(), "reading meaning ");
    QCOMPARE(stage.kit.tourAnchors.rectOf("reveal"), QRectF(560 - 34 - 4 - 34, 0, 34 + 4 + 34, 34));
}

void TestInputs::toggleSignalsRequestedValue_data() {
    QTest::addColumn<QByteArray>("settings");
    QTest::addColumn<QString>("log");
    QTest::newRow("off") << QByteArray("value: false") << "true true ";
    QTest::newRow("on") << QByteArray("value: true") << "false false ";
    QTest::newRow("disabled") << QByteArray("enabled: false") << "";
}

void TestInputs::toggleSignalsRequestedValue() {
    QFETCH(QByteArray, settings);
    Stage stage(
        "QueltaToggleRow { property string log; objectName: 'row'; focus: true; text: 'Remind me'; "
        "onSwitched: on => log += on + ' '; " +
        settings + " }");
    stage.press("row");
    QTest::keyClick(&stage.window, Qt::Key_Space);
    QTEST(stage.log(), "log");
}

void TestInputs::showingThePasswordKeepsTheKeys() {
    Stage stage(
        "Column { width: 400; AuthTextField { focus: true; fieldKey: 'field'; toggleable: true; "
        "obscured: true; toggleKey: 'eye' } AuthTextField { fieldKey: 'next' } }");
    stage.find("field")->forceActiveFocus();
    stage.type("ab");
    stage.press("eye");
    stage.type("cd");
    QCOMPARE(stage.find("field")->property("text"), "abcd");
    QTest::keyClick(&stage.window, Qt::Key_Right);
    QVERIFY(stage.find("eye")->hasActiveFocus());
    QTest::keyClick(&stage.window, Qt::Key_Tab);
    QVERIFY(!stage.find("eye")->hasActiveFocus());
}

void TestInputs::hiddenTextIsNotSelectable() {
    Stage stage(
        "AuthTextField { fieldKey: 'field'; focus: true; text: 'kotoba42'; obscured: true; "
        "readOnly: true }");
    QQuickItem *field = stage.find("field");
    const auto selected = [&] {
        QTest::mouseDClick(
            &stage.window, Qt::LeftButton, {}, field->mapToScene({40, 22}).toPoint());
        QTest::keySequence(&stage.window, QKeySequence::SelectAll);
        return field->property("selectedText").toString();
    };
    QCOMPARE(selected(), "");
    stage.item->setProperty("obscured", false);
    QCOMPARE(selected(), "kotoba42");
}

void TestInputs::describesControlsToScreenReader_data() {
    QTest::addColumn<QByteArray>("qml");
    QTest::addColumn<QAccessible::Role>("role");
    QTest::addColumn<QString>("name");
    QTest::addColumn<bool>("checked");
    const auto row = [](const char *qml, QAccessible::Role role, const char *name, bool checked) {
        QTest::newRow(qml) << QByteArray(qml) << role << QString(name) << checked;
    };
    row("QueltaToggleRow { text: 'Remind me'; value: true }", QAccessible::CheckBox, "Remind me",
        true);
    row("QueltaToggleRow { text: 'Remind me' }", QAccessible::CheckBox, "Remind me", false);
    row("IconToggle { text: 'Readings'; mark: 'あ'; on: true }", QAccessible::CheckBox, "Readings",
        true);
    row("SortTrigger { text: 'Sort' }", QAccessible::Button, "Sort", false);
    row("SortOptionRow { text: 'Newest'; selected: true }", QAccessible::MenuItem, "Newest", true);
    row("AuthCheckboxRow { text: 'Select all'; checked: true; partial: true }",
        QAccessible::CheckBox, "Select all", true);
    row("TimeField { text: 'Start'; hour: 7; minute: 5 }", QAccessible::Button, "Start, 07:05",
        false);
    row("PickerSheetRow { text: 'N5'; selected: true }", QAccessible::RadioButton, "N5", true);
    row("PickerSheetRow { text: 'N3'; singleSelect: true }", QAccessible::RadioButton, "N3", false);
    row("PickerSheetRow { text: 'N4'; note: '12' }", QAccessible::Button, "N4, 12", false);
    row("Label { text: 'Tags' }", QAccessible::StaticText, "Tags", false);
}

void TestInputs::describesControlsToScreenReader() {
    QFETCH(QByteArray, qml);
    Stage stage(qml);
    ScreenReader reader;
    const auto *told = QAccessible::queryAccessibleInterface(stage.item.get());
    QTEST(told->role(), "role");
    QTEST(told->text(QAccessible::Name), "name");
    QTEST(bool(told->state().checked), "checked");
}

void TestInputs::describesStatesToScreenReader() {
    Stage stage(
        "Column { AuthCheckboxRow { objectName: 'box'; text: 'Select all'; partial: true } "
        "QueltaTextArea { focus: true } }");
    ScreenReader reader;
    const auto state = QAccessible::queryAccessibleInterface(stage.find("box"))->state();
    QVERIFY(state.checkStateMixed && !state.checked);
    const auto *text = QAccessible::queryAccessibleInterface(stage.window.activeFocusItem());
    QCOMPARE(text->role(), QAccessible::EditableText);
    QVERIFY(text->state().multiLine);
}

/// It remembers what it has asked, as while a sheet rises into the window.
void TestInputs::screenReaderFindsWhatScrollsIntoSight() {
    Stage stage("Label { text: 'Below'; y: 500 }");
    const ScreenReader reader;
    const auto state = QAccessible::queryAccessibleInterface(stage.item.get())->state();
    QVERIFY(!state.offscreen && !state.invisible);
}

/// Without a screen reader, they only move between the controls.
void TestInputs::arrowKeysReadTexts() {
    Stage stage(
        "ScrollColumn { focus: true; width: 400; height: 400; SectionOverline { text: 'Title' } "
        "Paragraph { visible: false; text: 'Hidden' } "
        "QueltaButton { text: 'Go'; objectName: 'go' } Tag { text: 'N5' } "
        "Paragraph { text: 'End' } QueltaButton { text: 'Off'; enabled: false } }");
    const auto way = [&](std::initializer_list<Qt::Key> keys) {
        QStringList names;
        for (const Qt::Key key : keys) {
            QTest::keyClick(&stage.window, key);
            names += stage.window.activeFocusItem()->property("text").toString();
        }
        return names;
    };
    {
        const ScreenReader reader;
        using enum Qt::Key;
        QCOMPARE(way({Key_Down, Key_Down, Key_Down, Key_Down, Key_Down, Key_Up, Key_Up}),
            QStringList({"Title", "Go", "N5", "End", "End", "N5", "Go"}));
    }
    QCOMPARE(way({Qt::Key_Down, Qt::Key_Up}), QStringList({"Go", "Go"}));
}

void TestInputs::arrowKeysReadTables() {
    Stage stage(
        "ScrollColumn { focus: true; width: 400; height: 400; SectionOverline { text: 'Title' } "
        "Grid { columns: 3; spacing: -1; Repeater { model: 6; QueltaButton { required property int "
        "index; width: 100; text: index } } } Paragraph { text: 'End' } }");
    const ScreenReader reader;
    QStringList way;
    using enum Qt::Key;
    for (const Qt::Key key :
        {Key_Down, Key_Down, Key_Right, Key_Down, Key_Down, Key_Up, Key_Left, Key_Up, Key_Up}) {
        QTest::keyClick(&stage.window, key);
        way += stage.window.activeFocusItem()->property("text").toString();
    }
    QCOMPARE(way.join(' '), "Title 0 1 4 End 5 4 1 Title");
}

/// Otherwise Orca would say the whole dialog before it.
void TestInputs::messageOfDialogBelongsToWindow() {
    Stage stage(
        "ModalLayer { Accessible.role: Accessible.Dialog; Accessible.name: 'Long text'; "
        "Announcement { objectName: 'said'; text: 'Saved' } }");
    const ScreenReader reader;
    QTRY_VERIFY(stage.find("said")->isVisible());
    const auto *said = QAccessible::queryAccessibleInterface(stage.find("said"));
    QCOMPARE(said->parent()->object(), &stage.window);
}

void TestInputs::tagsAreSaid() {
    Stage stage("TagInput { focus: true; onEdited: now => tags = now }");
    const ScreenReader reader;
    for (const char *tag : {"pet", "big"}) {
        stage.type(tag);
        QTest::keyClick(&stage.window, Qt::Key_Return);
        QTRY_VERIFY(reader.announced.value(reader.announced.size() - 1).endsWith(tag));
    }
    QCOMPARE(reader.announced, QStringList({"pet", "pet, big"}));
}

void TestInputs::focusIsToldToScreenReader_data() {
    QTest::addColumn<QByteArray>("qml");
    for (const char *qml :
        {"QueltaButton { text: 'told' }", "NumberWheel { model: 24; Accessible.name: 'told' }",
            "QueltaField { placeholderText: 'told' }", "QueltaTextArea { hint: 'told' }",
            "QueltaPage { title: 'told' }"})
        QTest::newRow(qml) << QByteArray(qml);
}

void TestInputs::focusIsToldToScreenReader() {
    QFETCH(QByteArray, qml);
    Stage stage(qml);
    const ScreenReader reader;
    static QStringList told;
    told.clear();
    const auto before = QAccessible::installUpdateHandler([](QAccessibleEvent *event) {
        if (event->type() == QAccessible::Focus)
            told += event->accessibleInterface()->text(QAccessible::Name);
    });
    stage.item->forceActiveFocus();
    QAccessible::installUpdateHandler(before);
    QCOMPARE(told, QStringList("told"));
}

void TestInputs::openingFieldTellsOnlyItsFocus() {
    Stage stage("LazyLoader { width: 100; QueltaField { focus: true; text: 'Travel' } }");
    const ScreenReader reader;
    static QList<QAccessible::Event> told;
    told.clear();
    const auto before = QAccessible::installUpdateHandler([](QAccessibleEvent *event) {
        const bool isPlace = event->type() == QAccessible::LocationChanged;
        if (!isPlace && isWorthTelling(*event)) told += event->type();
    });
    stage.item->setProperty("needed", true);
    QAccessible::installUpdateHandler(before);
    QCOMPARE(told, (QList{QAccessible::ObjectShow, QAccessible::Focus}));
}

void TestInputs::hiddenTextIsNotTold() {
    Stage stage("QueltaField { focus: true; echoMode: TextInput.Password }");
    const ScreenReader reader;
    static QStringList told;
    told.clear();
    const auto before = QAccessible::installUpdateHandler([](QAccessibleEvent *event) {
        if (event->type() == QAccessible::TextUpdated && isWorthTelling(*event))
            told += static_cast<QAccessibleTextUpdateEvent *>(event)->textRemoved();
    });
    stage.type("secret");
    stage.item->setProperty("text", "");
    QAccessible::installUpdateHandler(before);
    QCOMPARE(told, QStringList());
}

void TestInputs::screenReaderActivatesControls_data() {
    QTest::addColumn<QByteArray>("control");
    QTest::addColumn<QString>("action");
    QTest::addColumn<QString>("log");
    const auto row = [](const char *control, const QString &action, const char *log) {
        QTest::newRow(control) << QByteArray(control) << action << QString(log);
    };
    const QString press = QAccessibleActionInterface::pressAction();
    row("QueltaButton { onClicked: log += 'x'", press, "x");
    row("QueltaButton { enabled: false; onClicked: log += 'x'", press, "");
    row("QueltaButton { Accessible.role: Accessible.PageTab; onClicked: log += 'x'", press, "x");
    row("IconToggle { onClicked: log += 'x'", QAccessibleActionInterface::toggleAction(), "x");
    row("QueltaToggleRow { onSwitched: on => log += on", QAccessibleActionInterface::toggleAction(),
        "true");
}

void TestInputs::screenReaderActivatesControls() {
    QFETCH(QByteArray, control);
    QFETCH(QString, action);
    Stage stage(control + "; property string log }");
    ScreenReader reader;
    auto *actions = QAccessible::queryAccessibleInterface(stage.item.get())->actionInterface();
    QVERIFY(actions->actionNames().contains(action));
    actions->doAction(action);
    QTEST(stage.log(), "log");
}

void TestInputs::screenReaderLeavesFieldByPressingButton() {
    Stage stage(
        "Column { property string log; TagInput { focus: true; onEdited: tags => log = tags.join() "
        "} "
        "QueltaButton { objectName: 'save' } }");
    const ScreenReader reader;
    stage.type("food");
    auto *save = QAccessible::queryAccessibleInterface(stage.find("save"))->actionInterface();
    save->doAction(QAccessibleActionInterface::pressAction());
    QCOMPARE(stage.log(), "food");
}

void TestInputs::passwordIsHiddenFromScreenReader() {
    Stage stage("AuthTextField { fieldKey: 'field'; label: 'Password'; text: 'kotoba42' }");
    ScreenReader reader;
    auto *field = QAccessible::queryAccessibleInterface(stage.find("field"));
    const auto heard = [&] {
        int from, to;
        return QStringList{field->text(QAccessible::Value), field->textInterface()->text(0, 8),
            field->textInterface()->textAtOffset(3, QAccessible::WordBoundary, &from, &to)};
    };
    QCOMPARE(heard(), QStringList(3, "kotoba42"));
    QCOMPARE(field->text(QAccessible::Name), "Password");
    stage.item->setProperty("obscured", true);
    QCOMPARE(heard(), QStringList(3, "••••••••"));
    QCOMPARE(field->text(QAccessible::Name), "Password");
}

/// Not the placeholder, which Qt takes for the description.
void TestInputs::messageDescribesField() {
    Stage stage("AuthTextField { fieldKey: 'field'; hint: 'Min 8'; message: 'With numbers' }");
    ScreenReader reader;
    const auto *field = QAccessible::queryAccessibleInterface(stage.find("field"));
    QCOMPARE(field->text(QAccessible::Description), "With numbers");
}

void TestInputs::errorIsSaidAfterTyping() {
    Stage stage(
        "AuthTextField { fieldKey: 'field'; focus: true; steady: true; messageIsError: true; "
        "message: text && text !== 'abc' ? 'Not the same' : '' }");
    const ScreenReader reader;
    for (const char *letter : {"a", "b", "c"}) {
        stage.type(letter);
        QTest::qWait(50);
    }
    QTest::qWait(1200);
    QCOMPARE(reader.announced, QStringList());
    stage.type("d");
    QTRY_COMPARE(reader.announced, QStringList("Not the same"));
}

void TestInputs::screenReaderClosesSheet() {
    Stage stage(
        "ModalLayer { property string log; Accessible.role: Accessible.Dialog; width: 600; height: "
        "400; onRejected: log += 'closed' }");
    ScreenReader reader;
    auto *ground = QAccessible::queryAccessibleInterface(stage.item.get())->child(0);
    QCOMPARE(ground->text(QAccessible::Name), "닫기");
    ground->actionInterface()->doAction(QAccessibleActionInterface::pressAction());
    QCOMPARE(stage.log(), "closed");
}

void TestInputs::sortsByMenu_data() {
    QTest::addColumn<QByteArray>("value");
    QTest::addColumn<QString>("mark");
    QTest::addColumn<Answering>("doing");
    QTest::addColumn<QString>("log");
    const auto press = [](const char *key) {
        return Answering([=](Learner &learner) { learner.press(key); });
    };
    QTest::newRow("another") << QByteArray("'a'") << "あ" << press("b") << "b";
    QTest::newRow("the same again")
        << QByteArray("'b'") << "い" << press("sort-option-selected") << "b";
    QTest::newRow("by keyboard") << QByteArray("'a'") << "あ" << Answering([](Learner &learner) {
        learner.pressKey(Qt::Key_Down);
        learner.pressKey(Qt::Key_Return);
    }) << "b";
    QTest::newRow("none is the present one") << QByteArray("'other'") << "あ" << press("a") << "a";
    QTest::newRow("Escape") << QByteArray("'a'") << "あ"
                            << Answering([](Learner &learner) { learner.pressKey(Qt::Key_Escape); })
                            << "";
}

void TestInputs::sortsByMenu() {
    QFETCH(QByteArray, value);
    QFETCH(Answering, doing);
    DevServer server;
    Viewer viewer(server);
    viewer.show(
        "QueltaListToolbar { property string log; width: 400; sortButtonKey: 'sort'; sortLabel: "
        "'Sort'; onSorted: value => log += value; sortValue: " +
        value +
        "\n"
        "sortOptions: [{ value: 'a', label: 'Newest', key: 'a', mark: 'あ' }, { value: 'b', label: "
        "'Alphabetical', key: 'b', mark: 'い' }] }");
    const QQuickItem *button = viewer.find("sort");
    QTEST(button->property("mark").toString(), "mark");
    viewer.press("sort");
    QVERIFY(button->property("on").toBool());
    QVERIFY(viewer.find("a")->mapToScene({}).y() >= button->mapToScene({0, 34}).y() + 4);
    doing(viewer);
    QTRY_VERIFY(!button->property("on").toBool());
    QTEST(viewer.log(), "log");
}

void TestInputs::selectsTime_data() {
    QTest::addColumn<Answering>("doing");
    QTest::addColumn<QString>("log");
    const auto keys = [](QList<int> keys) {
        return Answering([=](Learner &learner) {
            for (int key : keys) learner.pressKey(Qt::Key(key));
        });
    };
    const auto wheel = [](Learner &learner, const char *key, int turn) {
        const QQuickItem *item = learner.find(key);
        const QPointF place = item->mapToScene({item->width() / 2, item->height() / 2});
        QWheelEvent event(
            place, place, {}, {0, turn}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
        QCoreApplication::sendEvent(&learner.window, &event);
    };
    QTest::newRow("unchanged") << keys({Qt::Key_Return}) << "7:5";
    QTest::newRow("typed") << keys({'2', '3', '0', '9', Qt::Key_Return}) << "23:9";
    QTest::newRow("typed in short") << keys({'8', '4', '5', Qt::Key_Return}) << "8:45";
    QTest::newRow("typed anew") << keys({'1', Qt::Key_Down, '3', '6', Qt::Key_Return}) << "3:6";
    QTest::newRow("arrows, past the end")
        << keys({'0', Qt::Key_Up, Qt::Key_Right, Qt::Key_Down, Qt::Key_Return}) << "23:6";
    QTest::newRow("mouse wheel") << Answering([=](Learner &learner) {
        wheel(learner, "time-picker-hour", -240);
        // like a touchpad
        for (int i = 0; i < 4; ++i) wheel(learner, "time-picker-minute", 30);
        learner.press("time-picker-confirm");
    }) << "9:4";
    QTest::newRow("a press on a number") << Answering([](Learner &learner) {
        learner.app->kit.appearance.setSystem({});  // with animations
        const QQuickItem *hours = learner.find("time-picker-hour");
        QTest::mouseClick(&learner.window, Qt::LeftButton, {},
            hours->mapToScene({hours->width() / 2, hours->height() - 10}).toPoint());
        learner.press("time-picker-confirm");
    }) << "9:5";
    QTest::newRow("cancelled") << Answering([](Learner &learner) {
        learner.pressKey(Qt::Key_Up);
        learner.press("time-picker-cancel");
    }) << "";
}

void TestInputs::selectsTime() {
    QFETCH(Answering, doing);
    DevServer server;
    Viewer viewer(server);
    viewer.show(
        "TimeField { property string log; objectName: 'time'; text: 'A new day starts at'; hour: "
        "7; minute: 5; onPicked: (hour, minute) => log += hour + ':' + minute }");
    QCOMPARE(viewer.shown->property("time").toString(), "07:05");
    viewer.press("time");
    doing(viewer);
    QTRY_VERIFY(!viewer.find("time-picker-hour"));
    QTEST(viewer.log(), "log");
}

QTEST_MAIN(TestInputs)
#include "test_inputs.moc"
