#include "assistive_technology.h"
#include "stage.h"
#include <QClipboard>

using Type = QAccessible::TextBoundaryType;

/// What screen readers read character by character, word by word and line by line.
class TestAccessibleText : public QObject {
    Q_OBJECT
private slots:
    void divides_data() {
        QTest::addColumn<QByteArray>("field");
        QTest::addColumn<QString>("text");
        QTest::addColumn<Type>("type");
        QTest::addColumn<QStringList>("pieces");
        const auto row = [](const char *field, const char *text, Type type, QStringList pieces) {
            QTest::addRow("%s %d: %s", field, type, QByteArray(text).simplified().data())
                << QByteArray(field) << QString(text) << type << pieces;
        };
        const auto rows = [&](const char *text, const QStringList &letters,
                              const QStringList &words) {
            for (const char *field : {"QueltaField {", "QueltaTextArea {"}) {
                row(field, text, QAccessible::CharBoundary, letters + QStringList(""));
                row(field, text, QAccessible::WordBoundary, words);
                for (const Type type : {QAccessible::SentenceBoundary, QAccessible::LineBoundary,
                         QAccessible::ParagraphBoundary, QAccessible::NoBoundary})
                    row(field, text, type, {text});
            }
        };
        rows("", {}, {""});
        rows("猫", {"猫"}, {"猫"});
        rows("ねこ", {"ね", "こ"}, {"ねこ"});
        rows("(a)", {"(", "a", ")"}, {"(", "a", ")"});
        rows(" a", {" ", "a"}, {" ", "a"});
        rows("cat 猫", {"c", "a", "t", " ", "猫"}, {"cat", " ", "猫"});
        rows("👍🏽 a", {"👍🏽", " ", "a"}, {"👍🏽", " ", "a"});

        const char *password = "AuthTextField { fieldKey: 'field'; obscured: true;";
        row(password, "a b", QAccessible::CharBoundary, {"•", "•", "•", ""});
        row(password, "a b", QAccessible::WordBoundary, {"•••"});

        const char *area = "QueltaTextArea {", *lines = "A b. C.\n\nd\n";
        row(area, lines, QAccessible::SentenceBoundary, {"A b. ", "C.\n", "\n", "d\n"});
        row(area, lines, QAccessible::ParagraphBoundary, {"A b. C.\n", "\n", "d\n", ""});
        row(area, lines, QAccessible::LineBoundary, {"A b. C.\n", "\n", "d\n", ""});
        row("TextEdit { readOnly: true; Accessible.role: Accessible.StaticText;", "毎日勉強",
            QAccessible::WordBoundary, {"毎日", "勉強"});
        row("QueltaTextArea { width: 100;", "Wrapped words", QAccessible::LineBoundary,
            {"Wrapped ", "words"});
    }
    /// Every offset belongs to one piece, and has the right ones before and after it.
    void divides() {
        QFETCH(QByteArray, field);
        QFETCH(QString, text);
        QFETCH(Type, type);
        QFETCH(QStringList, pieces);
        Stage stage(field + " focus: true }");
        stage.item->setProperty("text", text);
        stage.item->forceActiveFocus();
        const ScreenReader reader;
        auto *told =
            QAccessible::queryAccessibleInterface(stage.window.activeFocusItem())->textInterface();
        int from, to, begin = 0;
        for (int i = 0; i < pieces.size(); ++i) {
            const int end = begin + int(pieces[i].size());
            const bool isLast = i == pieces.size() - 1;
            for (int offset = begin; offset < end + isLast; ++offset) {
                QCOMPARE(told->textAtOffset(offset, type, &from, &to), pieces[i]);
                QCOMPARE(std::pair(from, to), std::pair(begin, end));
                QCOMPARE(told->textBeforeOffset(offset, type, &from, &to), pieces.value(i - 1));
                QCOMPARE(to, i ? begin : -1);
                QCOMPARE(told->textAfterOffset(offset, type, &from, &to), pieces.value(i + 1));
                QCOMPARE(from, isLast ? -1 : end);
            }
            begin = end;
        }
        for (const int outside : {-3, int(text.size()) + 1})
            QCOMPARE(told->textAtOffset(outside, type, &from, &to), "");
    }
    void reportsEdits_data() {
        QTest::addColumn<QByteArray>("field");
        QTest::addColumn<QStringList>("edits");
        const QStringList edits{"+a at 0", "+b at 1", "-b at 1", "-a+cat 猫 at 0"};
        QTest::newRow("field") << QByteArray("QueltaField {") << edits;
        QTest::newRow("area") << QByteArray("QueltaTextArea {") << edits;
        QTest::newRow("password") << QByteArray(
                                         "AuthTextField { fieldKey: 'field'; obscured: true;")
                                  << QStringList{"+• at 0", "+• at 1", "-• at 1", "+•••• at 1"};
    }
    /// Typed, deleted and pasted text.
    void reportsEdits() {
        QFETCH(QByteArray, field);
        Stage stage(field + " focus: true }");
        const ScreenReader reader;
        stage.item->forceActiveFocus();
        QAccessible::queryAccessibleInterface(stage.window.activeFocusItem());
        stage.type("ab");
        QTest::keyClick(&stage.window, Qt::Key_Backspace);
        QTest::keyClick(&stage.window, Qt::Key_A, Qt::ControlModifier);
        QGuiApplication::clipboard()->setText("cat 猫");
        QTest::keyClick(&stage.window, Qt::Key_V, Qt::ControlModifier);
        QTEST(reader.edits, "edits");
    }
    /// Orca says only what has attributes.
    void attributesCoverWholeText() {
        for (const char *qml :
            {"QueltaField { text: '猫 cat' }", "QueltaTextArea { text: '猫 cat' }"}) {
            Stage stage(qml);
            const ScreenReader reader;
            stage.item->forceActiveFocus();
            int from = -1, to = -1;
            QAccessible::queryAccessibleInterface(stage.window.activeFocusItem())
                ->textInterface()
                ->attributes(2, &from, &to);
            QCOMPARE(std::pair(from, to), std::pair(0, 5));
        }
    }
};

QTEST_MAIN(TestAccessibleText)
#include "test_accessible_text.moc"
