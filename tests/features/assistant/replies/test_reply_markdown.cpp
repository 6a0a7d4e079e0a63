#include "features/assistant/replies/incomplete_markdown.h"
#include "features/assistant/replies/normalized_markdown.h"
#include "features/assistant/replies/reply_copy.h"
#include "features/assistant/replies/reply_document.h"
#include "features/assistant/replies/reply_marks.h"
#include "features/assistant/replies/search_link.h"
#include "long_reply.h"
#include <QAbstractTextDocumentLayout>
#include <QFontMetricsF>
#include <QTextBlock>
#include <QtTest>

static const ReplyLook look = [] {
    QFont font("Quelta Gothic");
    font.setPixelSize(15);
    return ReplyLook{font, Qt::gray, Qt::blue};
}();

/// A reply in a text document.
struct Page {
    explicit Page(const QString &markdown = {}) {
        text.setTextWidth(600);
        show(markdown);
    }
    void show(const QString &markdown) { document.show(partsOf(markdown, look)); }
    QString plain() const { return plainTextOf(text).text; }
    /// Positions of all decorations.
    QStringList places() const {
        QStringList places;
        for (QTextBlock block = text.firstBlock(); block.isValid(); block = block.next()) {
            const QRectF box = text.documentLayout()->blockBoundingRect(block);
            places += QString("%1 at %2, %3, %4 wide, %5 high")
                          .arg(block.text())
                          .arg(box.x(), 0, 'f', 1)
                          .arg(box.y(), 0, 'f', 1)
                          .arg(box.width(), 0, 'f', 1)
                          .arg(box.height(), 0, 'f', 1);
        }
        return places;
    }
    QTextDocument text;
    ReplyDocument document{text};
};

class TestReplyMarkdown : public QObject {
    Q_OBJECT
private slots:
    void codeBoxStaysInsideDocument();
    void barSpansQuotation();
    void codeBoxKeepsDistanceFromTable();
    void tableKeepsShortWordsWhole();
    void alignsItemsOfLongLists();
    /// After each character the document equals a newly created one, and shows no markup
    /// characters.
    void updatesIncrementally() {
        Page growing;
        for (qsizetype length = 1; length <= longReply.size(); ++length) {
            const QString markdown = closeOpenMarkdown(longReply.left(length));
            growing.show(markdown);
            const Page anew(markdown);
            QCOMPARE(growing.places(), anew.places());
            static const QRegularExpression raw(
                "\\*|`|\\||~~|\\]|\\\\|^#|^>|\\$\\$|---|example\\.com",
                QRegularExpression::MultilineOption);
            const QString seen = anew.plain().remove("**as it is**").remove("[ ]");
            const bool inCode = longReply.left(length).count("```") == 1;
            QVERIFY2(inCode || !seen.contains(raw),
                qPrintable(
                    "After " + longReply.left(length).right(30) + " one reads " + seen.right(60)));
        }
        growing.show(longReply);
        QCOMPARE(growing.places(), Page(longReply).places());
    }

    void closesOpenMarkup_data() {
        QTest::addColumn<QString>("written");
        QTest::addColumn<QString>("read");
        QTest::newRow("bold") << "a **bo" << "a **bo**";
        QTest::newRow("bold before a space") << "a **bold " << "a **bold** ";
        QTest::newRow("half closed") << "a **bold*" << "a **bold**";
        QTest::newRow("nested") << "**a *b" << "**a *b***";
        QTest::newRow("just begun") << "a **" << "a ";
        QTest::newRow("a star that multiplies") << "2 * 3 and 2*3" << "2 * 3 and 2*3";
        QTest::newRow("a name with bars") << "snake_case_" << "snake_case";
        QTest::newRow("code") << "say `ta" << "say `ta`";
        QTest::newRow("a fence begins") << "so:\n``" << "so:";
        QTest::newRow("in a fence") << "```\na **b" << "```\na **b";
        QTest::newRow("a fence ends") << "```\nab\n``" << "```\nab\n";
        QTest::newRow("the line of a heading or a list") << "Title\n-" << "Title";
        QTest::newRow("a number that may count items") << "so:\n1." << "so:";
        QTest::newRow("a link") << "see [the li" << "see the li";
        QTest::newRow("its address") << "see [the list](https://ex" << "see the list";
        QTest::newRow("a formula") << "then $R = e^" << "then ";
        QTest::newRow("money") << "costs $5 or" << "costs $5 or";
        QTest::newRow("a table's head") << "| a | **b" << "| a | **b**\n|---|---|";
        QTest::newRow("a table's rule") << "| a | b |\n|:-" << "| a | b |\n|---|---|";
        QTest::newRow("a table's row")
            << "| a | b |\n|:-:|---|\n| c | *d" << "| a | b |\n|:-:|---|\n| c | *d*";
    }
    void closesOpenMarkup() {
        QFETCH(QString, written);
        QTEST(closeOpenMarkdown(written), "read");
    }

    void parsesMarkdown_data() {
        QTest::addColumn<QString>("markdown");
        QTest::addColumn<QString>("read");
        QTest::newRow("bold quotation") << "**「猫」**は **“이것”**는" << "「猫」は “이것”는";
        QTest::newRow("money") << "$5 and $10" << "$5 and $10";
        QTest::newRow("American money") << "US$5 and US$ 6" << "US$5 and US$ 6";
        QTest::newRow("formulas") << "\\(x\\) and $y$" << "$x$ and $y$";
        QTest::newRow("displayed formulas") << "so\n$$x$$\n\\[y\\] then\n- a\n  $$z$$\n  b"
                                            << "so\n\n$x$\n\n$y$\n\nthen\n\n• a\n\n$z$\n\nb";
        QTest::newRow("markup") << "a<br>b <img src=x> &amp; &lt;i>" << "a\nb <img src=x> & <i>";
        QTest::newRow("a picture") << "![a tree](https://example.com/tree.png)" << "a tree";
        QTest::newRow("lines") << "one\ntwo" << "one\ntwo";
        QTest::newRow("a table") << "| a | b |\n|---|---|\n| c | d |" << "\na\tb\nc\td\n";
        for (const char *rule : {"|--|--|", "|-|-|", "| :- | :-: |", "-|-"})
            QTest::newRow(rule) << QString("| a | b |\n%1\n| - | - |").arg(rule)
                                << "\na\tb\n-\t-\n";
        QTest::newRow("code in a table") << "| `a \\| b` |\n|---|" << "\na | b\n";
        QTest::newRow("a list that counts on") << "9. a\n10. b" << "9. a\n10. b";
        QTest::newRow("a list that skips")
            << "3. **は**\n5. が\n120) を" << "3. は\n5. が\n120. を";
        QTest::newRow("a list to be counted")
            << "1. a\n1. b\n   - c\n1. d" << "1. a\n2. b\n  • c\n3. d";
        QTest::newRow("words in brackets")
            << "[뜻]: 먹다\n1. [猫]: 고양이" << "[뜻]: 먹다\n\n1. [猫]: 고양이";
        QTest::newRow("bold signs") << "**C++**는 **`食べる`**는" << "C++는 食べる는";
        for (const char *literal : {"2026. 1. 15. 금요일", "영업시간은 10~20시, 주말은 11~18시",
                 "5*3*2cm", "1,000원~2,000원 (정가 3,000원~)", "1. 2026. 1. 15. 회의"})
            QTest::newRow(literal) << literal << literal;
        QTest::newRow("items below long numbers")
            << "9. a\n   - b\n10. c\n   - d" << "9. a\n  • b\n10. c\n  • d";
        QTest::newRow("a date in a list") << "- 2026. 2. 3. 도쿄" << "• 2026. 2. 3. 도쿄";
        QTest::newRow("a signature") << "田中太郎\n====" << "田中太郎\n\n====";
        QTest::newRow("a table below a line")
            << "So:\n| a | b |\n|---|---|\n| c | d |" << "So:\n\na\tb\nc\td\n";
        QTest::newRow("paragraphs and items")
            << "one\n\ntwo\n\n- a\n  - b" << "one\n\ntwo\n\n• a\n  • b";
        QTest::newRow("stars in code") << "`**a**(b)`" << "**a**(b)";
        QTest::newRow("things to do") << "- [x] 復習\n- [ ] new" << "• ☑ 復習\n• ☐ new";
    }
    void parsesMarkdown() {
        QFETCH(QString, markdown);
        QTEST(Page(markdown).plain(), "read");
    }

    void showsPlainTextAsItIs() {
        for (const QString text : {"*Must* know", "**N5** _and_ __N4__",
                 "`a` ~~b~~ [c](d) 10~20 5*3", "$a$ $5 &amp; <b> <br>", "\\[x\\] \\(y\\) \\*"}) {
            QCOMPARE(Page(markdownOf(text)).plain(), text);
            QCOMPARE(withoutEscapes(markdownOf(text)), text);
        }
    }

    /// The only working links are web searches without further parameters.
    void opensOnlySearchLinks_data() {
        QTest::addColumn<QString>("link");
        QTest::addColumn<QString>("opens");
        const QString google = "https://www.google.com/search?";
        QTest::newRow("words") << google + "q=%E7%8C%AB+cafe" << google + "q=%E7%8C%AB%20cafe";
        QTest::newRow("pictures") << google + "tbm=isch&q=a%26b" << google + "q=a%26b&tbm=isch";
        QTest::newRow("more") << google + "q=a&hl=ja" << "";
        QTest::newRow("two questions") << google + "q=a&q=b" << "";
        QTest::newRow("nothing") << google + "q=%20" << "";
        QTest::newRow("a fragment") << google + "q=a#b" << "";
        QTest::newRow("another port") << "https://www.google.com:444/search?q=a" << "";
        QTest::newRow("a name") << "https://me@www.google.com/search?q=a" << "";
        QTest::newRow("another host") << "https://www.google.com.example.com/search?q=a" << "";
        QTest::newRow("no longer secure") << "http://www.google.com/search?q=a" << "";
        QTest::newRow("80 letters")
            << google + "q=" + QString(80, 'a') << google + "q=" + QString(80, 'a');
        QTest::newRow("81 letters") << google + "q=" + QString(81, 'a') << "";
        QTest::newRow("text that turns round") << google + "q=a%E2%80%AEb" << "";
        QTest::newRow("broken") << google + "q=%E7%8C" << "";
    }
    void opensOnlySearchLinks() {
        QFETCH(QString, link);
        const auto found = searchLinkOf(link);
        QTEST(found ? found->url().toString(QUrl::FullyEncoded) : QString(""), "opens");
    }

    /// {0} stands for the placeholder of the first source or reading.
    void addsReadingsAndCitations_data() {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QList<int>>("ends");
        QTest::addColumn<QString>("written");
        using Ends = QList<int>;
        QTest::newRow("at the end of its paragraph")
            << "one two\n\nthree" << Ends{3} << "one two [0]\n\nthree";
        QTest::newRow("in a list")
            << "- one\n- two\n1. three" << Ends{5, 11} << "- one [0]\n- two [1]\n1. three";
        QTest::newRow("two in one paragraph") << "one two" << Ends{3, 5} << "one two [0] [1]";
        QTest::newRow("without a place") << "one\n\ntwo" << Ends{-1} << "one\n\ntwo [0]";
        QTest::newRow("beyond the end") << "one" << Ends{99} << "one [0]";
        QTest::newRow("in a table")
            << "| a |\n|---|\n| b |\n\nc" << Ends{14} << "| a |\n|---|\n| b |\n\n[0]\n\nc";
        QTest::newRow("in code") << "```\na\n\nb\n```\nc" << Ends{4}
                                 << "```\na\n\nb\n```\n\n[0]\nc";
        QTest::newRow("in code that never ends") << "```\na" << Ends{4} << "```\na";
        QTest::newRow("in nothing") << " \n" << Ends{0} << " \n";
        QTest::newRow("with marks that Quelta did not write")
            << QString("a %1").arg(ReplyLetter::citation) << Ends{1}
            << QString("a %1 [0]").arg(QChar(QChar::ReplacementCharacter));
    }
    void addsReadingsAndCitations() {
        QFETCH(QString, text);
        QFETCH(QList<int>, ends);
        QList<WebSource> sources(ends.size());
        for (qsizetype i = 0; i < ends.size(); ++i)
            if (ends[i] >= 0) sources[i].end = ends[i];
        QTEST(withAdditions(text, {}, sources)
                  .replace(ReplyLetter::citation, '[')
                  .replace(ReplyLetter::endOfCitation, ']'),
            "written");
    }

    void readingsDoNotOverlap_data() {
        QTest::addColumn<QString>("markdown");
        QTest::newRow("words beside each other") << "{毎日=まいにち}{朝食=ちょうしょく}を";
        QTest::newRow("one of them bold") << "**{毎日=まいにち}**{朝食=ちょうしょく}";
        QTest::newRow("with little between them")
            << "{大丈夫=だいじょうぶ}, {彼女=かのじょ}の{学校=がっこう}";
        QTest::newRow("in a table") << "| {勉強=べんきょう}{中=ちゅう} |\n|---|\n";
    }
    void readingsDoNotOverlap() {
        QFETCH(QString, markdown);
        static const QRegularExpression word("\\{(.+?)=(.+?)\\}");
        ReplyExtras extras;
        for (auto found = word.match(markdown); found.hasMatch(); found = word.match(markdown)) {
            ChatReading &reading = extras.readings.emplaceBack();
            reading.term = found.captured(1);
            reading.reading = found.captured(2);
            markdown.replace(found.capturedStart(), found.capturedLength(),
                ReplyLetter::reading + QString::number(extras.readings.size() - 1) +
                    ReplyLetter::endOfReading);
        }
        Page page;
        page.document.show(partsOf(markdown, look, extras));
        QFont small = look.font;
        double end = -100;
        const auto above = marksIn(page.text).readings;
        QCOMPARE(above.size(), extras.readings.size());
        for (const ReplyMark &mark : above) {
            small.setPixelSize(mark.number);
            const double width = QFontMetricsF(small).horizontalAdvance(mark.text),
                         begin = mark.x + (mark.width - width) / 2;
            QVERIFY2(begin >= end + 2, qPrintable(mark.text));
            end = begin + width;
        }
    }
    /// Each line has its part of the reading.
    void readingBreaksWithItsWord() {
        ReplyExtras extras;
        ChatReading &reading = extras.readings.emplaceBack();
        reading.term = "命令形";
        reading.reading = "めいれいけい";
        Page page;
        page.text.setTextWidth(20);
        page.document.show(partsOf(
            ReplyLetter::reading + QString::number(0) + ReplyLetter::endOfReading, look, extras));
        QStringList above;
        for (const ReplyMark &mark : marksIn(page.text).readings) above += mark.text;
        QCOMPARE(above, (QStringList{"めい", "れい", "けい"}));
    }
};

/// Also without text above or below it.
void TestReplyMarkdown::codeBoxStaysInsideDocument() {
    QFont font;
    font.setPixelSize(15);
    QTextDocument text;
    ReplyDocument(text).show(partsOf("```\ncode\n```", {font}));
    const auto boxes = marksIn(text).boxes;
    QCOMPARE(boxes.size(), 1);
    QVERIFY(boxes[0].y >= 0 && boxes[0].y + boxes[0].height <= text.size().height());
}

static double bottomOfLastLine(const QTextBlock &block) {
    const QTextLayout &layout = *block.layout();
    return layout.position().y() + layout.lineAt(layout.lineCount() - 1).rect().bottom();
}

/// The bar beside a quotation ends with its text.
void TestReplyMarkdown::barSpansQuotation() {
    for (const char *quotation : {"> one", "> one\n> two", "> one\n>\n> two"}) {
        const Page page(quotation);
        const ReplyMark bar = marksIn(page.text).lines.last();
        QCOMPARE(bar.y + bar.height, bottomOfLastLine(page.text.lastBlock()));
    }
}

void TestReplyMarkdown::tableKeepsShortWordsWhole() {
    Page page(
        "| Word | Reading | Type | Level | Meaning |\n|---|---|---|---|---|\n"
        "| 約束 | やくそく | noun | N3 | a promise, an appointment or an agreement with somebody "
        "|");
    page.places();  // lays it out
    for (QTextBlock cell = page.text.firstBlock(); cell.isValid(); cell = cell.next())
        if (cell.length() < 10) QVERIFY2(cell.layout()->lineCount() <= 1, qPrintable(cell.text()));
}

/// What follows a table has its own margin.
void TestReplyMarkdown::codeBoxKeepsDistanceFromTable() {
    const Page page("| a |\n|---|\n| b |\n```\ncode\n```");
    const QTextBlock cell = page.text.lastBlock().previous();
    QVERIFY(marksIn(page.text).boxes[0].y > bottomOfLastLine(cell) + 12);
}

/// Long numbers need more room.
void TestReplyMarkdown::alignsItemsOfLongLists() {
    const Page page("98. a\n99. b\n100. c\n101. d");
    page.text.size();  // layouts the text
    for (QTextBlock block = page.text.firstBlock(); block.isValid(); block = block.next()) {
        const QTextLine line = block.layout()->lineAt(0);
        const int text = int(block.text().indexOf('\t')) + 1;
        QCOMPARE(line.cursorToX(text), line.x() - block.blockFormat().textIndent());
        QVERIFY(line.cursorToX(text) - line.cursorToX(text - 1) > 2);
    }
}

QTEST_MAIN(TestReplyMarkdown)
#include "test_reply_markdown.moc"
