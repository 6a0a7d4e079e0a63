#include "input_method.h"
#include "stage.h"
#include <QClipboard>

class TestFields : public QObject {
    Q_OBJECT
private slots:
    void init() { failOnWarnings(); }
    void removesLineBreaks_data();
    void removesLineBreaks();
    void showsStartOfLongText();
    void preeditStaysInItsField();
    void actionsIncludePreedit_data();
    void actionsIncludePreedit();
    void passwordIgnoresInputMethod();
    void heldEnterSubmitsOnce();
};

void TestFields::removesLineBreaks_data() {
    QTest::addColumn<QByteArray>("field");
    QTest::addColumn<QString>("pasted");
    QTest::addColumn<QString>("text");
    const QByteArray words = "QueltaField { objectName: 'field' }";
    const QByteArray search = "QueltaSearchField { fieldKey: 'field' }";
    const QByteArray secret =
        "AuthTextField { fieldKey: 'field'; obscured: true; sensitiveInput: true }";
    const QByteArray address =
        "AuthTextField { fieldKey: 'field'; inputMethodHints: Qt.ImhEmailCharactersOnly }";
    QTest::newRow("at the end") << words << "kotoba\n" << "kotoba";
    QTest::newRow("around a word") << search << "\r\n言葉\r\n" << "言葉";
    QTest::newRow("between words") << words << "12 Sejong-daero \r\n\r\n  Seoul\n"
                                   << "12 Sejong-daero Seoul";
    QTest::newRow("another kind") << words << "one\u2028two\u2029three" << "one two three";
    QTest::newRow("in a long list")
        << words << QString("word\n").repeated(5000) << QString("word ").repeated(5000).chopped(1);
    QTest::newRow("in Japanese") << search << "猿も木から\n落ちる。\r\n「さる」 monkey\n猿"
                                 << "猿も木から落ちる。「さる」 monkey 猿";
    QTest::newRow("in a book") << search << QString("言葉\n").repeated(9000)
                               << QString("言葉").repeated(67);
    QTest::newRow("with invisible characters")
        << search << "\uFEFF東\u200B京\u2060\n\u200B駅\u200E sta\u00ADtion👩‍🏫"
        << "東京駅 station👩‍🏫";
    QTest::newRow("in a list of words") << words << "夏祭り\n浴衣" << "夏祭り 浴衣";
    QTest::newRow("in a password") << secret << " koto\u200B ba42 \n" << " koto\u200B ba42 ";
    QTest::newRow("in an address") << address << "minji.park@\n\u200Bexample.com\n"
                                   << "minji.park@example.com";
}

/// The next form may have appeared meanwhile.
void TestFields::heldEnterSubmitsOnce() {
    Stage stage("QueltaField { objectName: 'field'; property int sent; onAccepted: ++sent }");
    stage.press("field");
    for (const bool again : {false, true, true}) {
        QKeyEvent press(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier, "\r", again);
        QCoreApplication::sendEvent(&stage.window, &press);
    }
    QCOMPARE(stage.find("field")->property("sent").toInt(), 1);
}

void TestFields::removesLineBreaks() {
    QFETCH(QByteArray, field);
    QFETCH(QString, pasted);
    Stage stage(field);
    QQuickItem *input = stage.find("field");
    stage.press("field");
    QGuiApplication::clipboard()->setText(pasted);
    QTest::keySequence(&stage.window, QKeySequence::Paste);
    QTEST(input->property("text").toString(), "text");
    QCOMPARE(input->property("cursorPosition"), input->property("length"));
    QTest::keySequence(&stage.window, QKeySequence::Undo);
    QCOMPARE(input->property("text").toString(), "");
}

void TestFields::showsStartOfLongText() {
    Stage stage(
        "Column { QueltaField { objectName: 'name'; width: 100; text: 'a name that is longer than "
        "its field' } QueltaField { objectName: 'next' } }");
    const auto beginning = [&] {
        QRectF place;
        QMetaObject::invokeMethod(
            stage.find("name"), "positionToRectangle", Q_RETURN_ARG(QRectF, place), Q_ARG(int, 0));
        return place.x();
    };
    QVERIFY(beginning() >= 0);
    stage.press("name");
    QTest::keyClick(&stage.window, Qt::Key_End);
    QVERIFY(beginning() < 0);
    stage.press("next");
    QVERIFY(beginning() >= 0);
}

void TestFields::preeditStaysInItsField() {
    Stage stage(
        "Column { QueltaField { objectName: 'name' } QueltaField { objectName: 'address' } }");
    const auto read = [&](const char *key) { return stage.find(key)->property("text").toString(); };
    InputMethod method;
    stage.press("name");
    method.compose("글");
    stage.press("address");
    method.send({}, "글");  // some input methods commit twice
    QCOMPARE(read("name"), "글");
    QCOMPARE(read("address"), "");
    for (int twice = 0; twice < 2; ++twice) {
        method.compose("하");
        method.commit();
    }
    method.send({}, "。");  // without a composition, each commit is intended
    method.send({}, "。");
    QCOMPARE(read("address"), "하하。。");

    QInputMethodEvent late;
    QCoreApplication::sendEvent(stage.find("name"), &late);
    QVERIFY(!stage.find("name")->property("cursorVisible").toBool());
}

void TestFields::actionsIncludePreedit_data() {
    QTest::addColumn<std::function<void(Stage &)>>("action");
    QTest::addColumn<QString>("text");
    const auto row = [](const char *name, std::function<void(Stage &)> action, const char *text) {
        QTest::newRow(name) << action << text;
    };
    row("click", [](Stage &stage) { stage.press("send"); }, "고양이|");
    row("shortcut", [](Stage &stage) { QTest::keySequence(&stage.window, {"Ctrl+S"}); }, "고양이|");
    row(
        "key",
        [](Stage &stage) {
            QTest::keyClick(&stage.window, Qt::Key_Control);
            QCOMPARE(stage.find("field")->property("text"), "고양");
            QTest::keyClick(&stage.window, Qt::Key_Return, Qt::ControlModifier);
        },
        "고양이|");
    row("closing the window", [](Stage &stage) { stage.window.close(); }, "고양이");
    row(
        "paste",
        [](Stage &stage) {
            QGuiApplication::clipboard()->setText("!");
            QTest::keySequence(&stage.window, QKeySequence::Paste);
        },
        "고양이!");
}

void TestFields::actionsIncludePreedit() {
    QFETCH(std::function<void(Stage &)>, action);
    for (const auto &[field, onlyByReset] :
        {std::pair("QueltaField", false), {"QueltaTextArea", false}, {"QueltaTextArea", true}}) {
        Stage stage(QByteArray("Column { width: 300; function send() { field.text += '|' }\n") +
            field +
            " { id: field; objectName: 'field'; focus: true; Keys.onPressed: event => "
            "{ if (event.key === Qt.Key_Return) send() } }\n"
            "QueltaButton { objectName: 'send'; focusPolicy: Qt.TabFocus; onClicked: send() }\n"
            "Shortcut { sequence: 'Ctrl+S'; onActivated: send() } }");
        InputMethod method(onlyByReset);
        stage.press("field");
        stage.type("고양");
        method.compose("이");
        action(stage);
        QTEST(stage.find("field")->property("text").toString(), "text");
    }
}

void TestFields::passwordIgnoresInputMethod() {
    Stage stage(
        "AuthTextField { fieldKey: 'field'; toggleKey: 'show'; obscured: true; toggleable: true; "
        "sensitiveInput: true }");
    const auto composes = [&] {
        QInputMethodQueryEvent query(Qt::ImHints);
        QCoreApplication::sendEvent(stage.find("field"), &query);
        // Qt disables input methods for hidden text
        return !(query.value(Qt::ImHints).toInt() & Qt::ImhHiddenText);
    };
    QVERIFY(!composes());
    stage.press("show");
    QCOMPARE(stage.find("field")->property("echoMode").toInt(), 0);
    QVERIFY(!composes());
}

QTEST_MAIN(TestFields)
#include "test_fields.moc"
