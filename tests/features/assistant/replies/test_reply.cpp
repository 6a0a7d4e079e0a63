#include "features/assistant/replies/reply_text.h"
#include "long_reply.h"
#include "stage.h"
#include <QAccessible>
#include <QClipboard>
#include <QDesktopServices>

/// A reply as a learner sees it.
class TestReply : public QObject {
    Q_OBJECT
private slots:
    void init() {
        stage_ = std::make_unique<Stage>(
            "import Quelta.Assistant\nReply { objectName: 'reply'; width: 600 }");
        reply_ = qobject_cast<ReplyText *>(stage_->find("reply"));
        edit_ = reply_->property("edit").value<QQuickItem *>();
    }
    void keepsWhatIsSelectedWhileItGrows();
    void copiesWhatALearnerWouldWrite_data();
    void copiesWhatALearnerWouldWrite();
    void drawsFormulasWhenTheyAreReady();
    void selectsAFormulaAsEvenlyAsText();
    void displaysFormulasBetweenLines_data();
    void displaysFormulasBetweenLines();
    void opensASearch();
    void citesWhatItFound();
    void isReadAloudOnceItIsThere();
    void remembersTheRowOfATable();

public slots:
    void browse(const QUrl &page) { opened_ += page.toString(); }

private:
    QString text() const {
        QString text;
        QMetaObject::invokeMethod(
            edit_, "getText", Q_RETURN_ARG(QString, text), Q_ARG(int, 0), Q_ARG(int, 100000));
        return text;
    }
    void select(const QString &from, const QString &to) {
        const QString all = text();
        QVERIFY(all.contains(from) && all.contains(to));
        QMetaObject::invokeMethod(edit_, "select", Q_ARG(int, int(all.indexOf(from))),
            Q_ARG(int, int(all.indexOf(to) + to.size())));
    }
    QString copied() const {
        reply_->copy();
        return QGuiApplication::clipboard()->text();
    }
    QStringList opened_;
    std::unique_ptr<Stage> stage_;
    ReplyText *reply_;
    QQuickItem *edit_;
};

/// Also when other colours come, and when the reply is finished.
void TestReply::keepsWhatIsSelectedWhileItGrows() {
    const QString chosen = "I finished my homework.\n2. Oh no.";
    reply_->setProperty("growing", true);
    reply_->setProperty("text", longReply.left(800));
    select("I finished", "Oh no.");
    for (qsizetype length = 800; length < longReply.size(); length += 7) {
        reply_->setProperty("text", longReply.left(length));
        QCOMPARE(copied(), chosen);
    }
    reply_->setProperty("text", longReply);
    reply_->setProperty("growing", false);
    QCOMPARE(copied(), chosen);
    stage_->kit.appearance.setMode(Appearance::Dark);
    QCOMPARE(copied(), chosen);
}

void TestReply::copiesWhatALearnerWouldWrite_data() {
    QTest::addColumn<QString>("from");
    QTest::addColumn<QString>("to");
    QTest::addColumn<QString>("copied");
    QTest::newRow("rows of a table")
        << "食べる" << "飲んじゃう"
        << "食べる\t食べてしまう\t食べちゃう\n飲む\t飲んでしまう\t飲んじゃう";
    QTest::newRow("a column of a table") << "食べる" << "飲む" << "食べる\n飲む";
    QTest::newRow("a list") << "on the train" << "in the rain" << "on the train\n  • in the rain";
    QTest::newRow("a formula") << "Here " << " tells" << "Here $S$ tells";
}
void TestReply::copiesWhatALearnerWouldWrite() {
    QFETCH(QString, from);
    QFETCH(QString, to);
    reply_->setProperty("text", longReply);
    select(from, to);
    QTEST(copied(), "copied");
}

void TestReply::drawsFormulasWhenTheyAreReady() {
    reply_->setProperty("text", "$$\\frac{1}{x}$$ and $\\nonsense{$");
    // nobody can draw it: it stays as it was written
    QTRY_VERIFY(text().contains("\\nonsense{"));
    QTRY_COMPARE(reply_->formulas()->rowCount(), 1);
}

void TestReply::displaysFormulasBetweenLines_data() {
    QTest::addColumn<QString>("text");
    const QString formula = "$$\\sum_{i=1}^n \\frac{x_i}{y_i}$$";
    QTest::newRow("in a paragraph") << "above\n" + formula + "\nbelow";
    QTest::newRow("in a line") << "above " + formula + " below";
    QTest::newRow("in an item") << "1. above\n   " + formula + "\n   below";
    QTest::newRow("as an item") << "- above\n- " + formula + "\n- below";
}
void TestReply::displaysFormulasBetweenLines() {
    QFETCH(QString, text);
    reply_->setProperty("text", text);
    QTRY_COMPARE(reply_->formulas()->rowCount(), 1);
    stage_->window.grabWindow();
    const auto lineOf = [this](const QString &word) {
        QRectF line;
        QMetaObject::invokeMethod(edit_, "positionToRectangle", Q_RETURN_ARG(QRectF, line),
            Q_ARG(int, int(this->text().indexOf(word))));
        return line;
    };
    const auto formula = reply_->formulas()->index(0, 0).data(Qt::UserRole).value<ReplyMark>();
    QVERIFY(lineOf("above").bottom() <= formula.y);
    QVERIFY(lineOf("below").top() >= formula.y + formula.height);
}

/// All of it, where it stands, and no part of it darker than the rest.
void TestReply::selectsAFormulaAsEvenlyAsText() {
    reply_->setProperty("text", "Here $S$ tells.\n\n$$\\sum_{i=1}^n x_i$$");
    QTRY_COMPARE(reply_->formulas()->rowCount(), 2);
    stage_->window.grabWindow();
    const auto formula = [this](int row) {
        const auto mark = reply_->formulas()->index(row, 0).data(Qt::UserRole).value<ReplyMark>();
        return QRectF(mark.x, mark.y, mark.width, mark.height).toAlignedRect();
    };
    const QRect inLine = formula(0), displayed = formula(1);
    QMetaObject::invokeMethod(edit_, "selectAll");
    const QImage seen = stage_->window.grabWindow();
    const QColor selected = seen.pixelColor(1, inLine.top() - 1);
    QVERIFY(selected != Qt::white);
    for (const QPoint corner : {inLine.topLeft(), inLine.bottomLeft(), displayed.topLeft(),
             displayed.bottomLeft(), displayed.topRight()})
        QCOMPARE(seen.pixelColor(corner), selected);
    QCOMPARE(seen.pixelColor(20, displayed.center().y()), QColor(Qt::white));
}

/// Once the reply is complete.
void TestReply::opensASearch() {
    QDesktopServices::setUrlHandler("https", this, "browse");
    reply_->setProperty("text", "[cats](https://www.google.com/search?q=cats&tbm=isch)");
    const auto press = [&] {
        stage_->window.grabWindow();
        QTest::mouseClick(
            &stage_->window, Qt::LeftButton, {}, edit_->mapToScene({20, 12}).toPoint());
    };
    press();
    QVERIFY(opened_.isEmpty());
    reply_->setProperty("complete", true);
    press();
    QCOMPARE(opened_, QStringList("https://www.google.com/search?q=cats&tbm=isch"));
    QDesktopServices::unsetUrlHandler("https");
}

void TestReply::citesWhatItFound() {
    WebSource page;
    page.url = QUrl("https://example.org/cats");
    page.title = "Cats";
    reply_->setProperty("sources", QVariant::fromValue(QList{page}));
    reply_->setProperty("text", "They sleep.");
    stage_->window.grabWindow();
    const QQuickItem *citation = stage_->find("assistant-webcitation-open-0");
    QCOMPARE(citation->property("text").toString(), "[1]");
    QCOMPARE(citation->property("tip").toString(), "Cats\nexample.org");
}

/// As a learner would write it, not as Markdown.
void TestReply::isReadAloudOnceItIsThere() {
    const auto name = [this] {
        return QAccessible::queryAccessibleInterface(edit_)->text(QAccessible::Name);
    };
    reply_->setProperty("growing", true);
    reply_->setProperty("text", "They **sleep**");
    QCOMPARE(name(), "");
    reply_->setProperty("text", "They **sleep** a lot.");
    reply_->setProperty("growing", false);
    QCOMPARE(name(), "They sleep a lot.");
}

/// While somebody reads it, the text around it may change its height.
void TestReply::remembersTheRowOfATable() {
    reply_->setProperty("margin", 20);
    reply_->setProperty(
        "text", "| a | b |\n|--|--|\n" + QString("| 食べる | to eat |\n").repeated(30));
    stage_->window.grabWindow();
    const double top = reply_->hold(600);
    QVERIFY2(top > 550 && top <= 600, qPrintable(QString::number(top)));
}

QTEST_MAIN(TestReply)
#include "test_reply.moc"
