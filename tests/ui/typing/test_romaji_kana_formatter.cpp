#include "core/app_engine.h"
#include <QQmlComponent>
#include <QQuickWindow>
#include <QtTest>

class TestRomajiKanaFormatter : public QObject {
    Q_OBJECT
private slots:
    void convertsWhatStandsBeforeTheCaret_data();
    void convertsWhatStandsBeforeTheCaret();
};

void TestRomajiKanaFormatter::convertsWhatStandsBeforeTheCaret_data() {
    QTest::addColumn<QString>("settings");
    QTest::addColumn<QString>("before");
    QTest::addColumn<int>("caret");
    QTest::addColumn<QString>("text");
    QTest::addColumn<int>("caretAfter");
    QTest::newRow("kawa") << "" << "ねこ" << 0 << "かわねこ" << 2;
    QTest::newRow("konni") << "" << "" << 0 << "こんい" << 3;
    QTest::newRow("kan") << "" << "ねこ" << 1 << "ねかnこ" << 3;
    QTest::newRow("PAN") << "" << "" << 0 << "パN" << 2;
    QTest::newRow("PAnn") << "hiraganaOnly: true" << "カ" << 1 << "カぱん" << 3;
    QTest::newRow("green") << "enabled: false" << "" << 0 << "green" << 5;
}

void TestRomajiKanaFormatter::convertsWhatStandsBeforeTheCaret() {
    QFETCH(QString, settings);
    QFETCH(QString, before);
    QFETCH(int, caret);
    AppEngine engine;
    QQmlComponent component(&engine);
    component.setData(
        QString("import QtQuick; import Quelta.Typing\n"
                "TextInput { id: it; focus: true; RomajiKanaFormatter { field: it; %1 } }")
            .arg(settings)
            .toUtf8(),
        {});
    QQuickWindow window;
    const std::unique_ptr<QObject> made(component.create());
    auto *input = qobject_cast<QQuickItem *>(made.get());
    QVERIFY2(input, qPrintable(component.errorString()));
    input->setParentItem(window.contentItem());
    window.show();
    window.requestActivate();
    QVERIFY(waitUntil([&] { return window.isActive(); }));
    input->setProperty("text", before);
    input->setProperty("cursorPosition", caret);

    for (const char key : QByteArray(QTest::currentDataTag())) QTest::keyClick(&window, key);
    QTEST(input->property("text").toString(), "text");
    QTEST(input->property("cursorPosition").toInt(), "caretAfter");
}

QTEST_MAIN(TestRomajiKanaFormatter)
#include "test_romaji_kana_formatter.moc"
