#include "stage.h"

/// Selecting Japanese words, which have no spaces between them.
class TestWordSelection : public QObject {
    Q_OBJECT
private slots:
    void doubleClickSelectsWord_data() {
        QTest::addColumn<QString>("text");
        QTest::addColumn<int>("letter");
        QTest::addColumn<QString>("word");
        QTest::newRow("between others") << "この図書館で毎日勉強しています。" << 3 << "図書館";
        QTest::newRow("its last letter") << "この図書館で毎日勉強しています。" << 4 << "図書館";
        QTest::newRow("at the end of a line") << "図書館\n毎日" << 2 << "図書館";
        QTest::newRow("before Korean") << "図書館에서 공부해요" << 0 << "図書館";
        QTest::newRow("Korean") << "図書館에서 공부해요" << 7 << "공부해요";
        QTest::newRow("tied together") << "毎日食\u2060べます" << 2 << "食\u2060べ";
    }
    void doubleClickSelectsWord() {
        QFETCH(QString, text);
        QFETCH(int, letter);
        Page page(text);
        page.pressTwice(letter);
        QTEST(page.selected(), "word");
    }
    void draggingSelectsWholeWords() {
        Page page("この図書館で毎日勉強しています。");
        page.pressTwice(3);
        page.send(QEvent::MouseMove, 7);
        QCOMPARE(page.selected(), "図書館で毎日");
        page.send(QEvent::MouseMove, 0);
        QCOMPARE(page.selected(), "この図書館");
        page.send(QEvent::MouseButtonRelease, 0);
        QTest::mouseMove(&page.window, page.at(9));
        QCOMPARE(page.selected(), "この図書館");
    }
    void tripleClickSelectsParagraph() {
        Page page("この図書館で。\n毎日");
        page.pressTwice(3);
        page.send(QEvent::MouseButtonRelease, 3);
        page.send(QEvent::MouseButtonPress, 3);
        QCOMPARE(page.selected().trimmed(), "この図書館で。");
    }

private:
    struct Page : Stage {
        explicit Page(const QString &text)
            : Stage(
                  "TextEdit { id: edit; width: 500; readOnly: true; selectByMouse: true; "
                  "font.pixelSize: 20; WordSelection { of: edit } }") {
            item->setProperty("text", text);
        }
        /// The centre of a character.
        QPoint at(int letter) const {
            QRectF before, behind;
            for (const auto &[place, caret] : {std::pair(letter, &before), {letter + 1, &behind}})
                QMetaObject::invokeMethod(item.get(), "positionToRectangle",
                    Q_RETURN_ARG(QRectF, *caret), Q_ARG(int, place));
            return QPointF((before.x() + behind.x()) / 2 + 3, before.center().y()).toPoint();
        }
        void send(QEvent::Type type, int letter) {
            const bool ends = type == QEvent::MouseButtonRelease;
            QMouseEvent event(type, at(letter), window.mapToGlobal(at(letter)),
                type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton,
                ends ? Qt::NoButton : Qt::LeftButton, {});
            QCoreApplication::sendEvent(&window, &event);
        }
        /// Keeps the button pressed.
        void pressTwice(int letter) {
            for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease,
                     QEvent::MouseButtonPress, QEvent::MouseButtonDblClick})
                send(type, letter);
        }
        QString selected() const { return item->property("selectedText").toString(); }
    };
};

QTEST_MAIN(TestWordSelection)
#include "test_word_selection.moc"
