#include "core/app_engine.h"
#include <QQmlComponent>
#include <QQuickWindow>
#include <QtTest>

class TestRomajiKanaFormatter : public QObject {
    Q_OBJECT
private slots:
    void convertsBeforeCursor_data();
    void convertsBeforeCursor();
    void keepsUnconvertedText_data();
    void keepsUnconvertedText();
    void returnsLettersThatMayBeEnglish_data();
    void returnsLettersThatMayBeEnglish();

private:
    /// A text field with the formatter in a focused window.
    QQuickItem *show(const QString &settings);
    AppEngine engine_;
    std::optional<QQuickWindow> window_;
    std::unique_ptr<QObject> made_;
};

QQuickItem *TestRomajiKanaFormatter::show(const QString &settings) {
    QQmlComponent component(&engine_);
    component.setData(
        QString("import QtQuick; import Quelta.Typing\n"
                "TextInput { id: it; focus: true; RomajiKanaFormatter { objectName: 'formatter'; "
                "field: it; %1 } }")
            .arg(settings)
            .toUtf8(),
        {});
    window_.emplace();
    made_.reset(component.create());
    auto *input = qobject_cast<QQuickItem *>(made_.get());
    if (!input) qFatal("%s", qPrintable(component.errorString()));
    input->setParentItem(window_->contentItem());
    window_->show();
    window_->requestActivate();
    if (!waitUntil([&] { return window_->isActive(); })) qFatal("No window has the focus");
    return input;
}

void TestRomajiKanaFormatter::convertsBeforeCursor_data() {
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

void TestRomajiKanaFormatter::convertsBeforeCursor() {
    QFETCH(QString, settings);
    QFETCH(QString, before);
    QFETCH(int, caret);
    QQuickItem *input = show(settings);
    input->setProperty("text", before);
    input->setProperty("cursorPosition", caret);

    for (const char key : QByteArray(QTest::currentDataTag())) QTest::keyClick(&*window_, key);
    QTEST(input->property("text").toString(), "text");
    QTEST(input->property("cursorPosition").toInt(), "caretAfter");
}

void TestRomajiKanaFormatter::keepsUnconvertedText_data() {
    QTest::addColumn<QString>("keys");  // < is the backspace, ^ moves to the start
    QTest::addColumn<QString>("shown");
    QTest::addColumn<QString>("finished");
    QTest::newRow("kana") << "hon" << "ほn" << "ほん";
    QTest::newRow("English") << "firefly" << "ふぃれfly" << "firefly";
    QTest::newRow("mended") << "firt<efly" << "ふぃれfly" << "firefly";
    QTest::newRow("a whole syllable taken back") << "cataka<<t" << "かt" << "cat";
    QTest::newRow("more before it") << "fly^fire" << "ふぃれfly" << "firefly";
}

void TestRomajiKanaFormatter::keepsUnconvertedText() {
    QFETCH(QString, keys);
    QQuickItem *input = show("keepsUnconverted: true");
    for (int i = 0; i < 2; ++i) {  // the second input replaces the first
        QMetaObject::invokeMethod(input, "selectAll");
        for (const char key : keys.toLatin1())
            key == '<'       ? QTest::keyClick(&*window_, Qt::Key_Backspace)
                : key == '^' ? QTest::keyClick(&*window_, Qt::Key_Home)
                             : QTest::keyClick(&*window_, key);
        QTEST(input->property("text").toString(), "shown");
        for (int j = 0; j < 2; ++j) {
            QMetaObject::invokeMethod(made_->findChild<QObject *>("formatter"), "finish");
            QTEST(input->property("text").toString(), "finished");
        }
    }
}

/// The search also looks for them: "where?" isn't うぇれ.
void TestRomajiKanaFormatter::returnsLettersThatMayBeEnglish_data() {
    QTest::addColumn<QString>("letters");
    QTest::newRow("where?") << "where?";
    QTest::newRow("ko-hi-") << "";
    QTest::newRow("500") << "";
}

void TestRomajiKanaFormatter::returnsLettersThatMayBeEnglish() {
    show("keepsUnconverted: true");
    for (const char key : QByteArray(QTest::currentDataTag())) QTest::keyClick(&*window_, key);
    QString letters;
    QMetaObject::invokeMethod(
        made_->findChild<QObject *>("formatter"), "finish", Q_RETURN_ARG(QString, letters));
    QTEST(letters, "letters");
}

QTEST_MAIN(TestRomajiKanaFormatter)
#include "test_romaji_kana_formatter.moc"
