#include "core/clipboard.h"
#include <QMimeData>

class TestClipboard : public QObject {
    Q_OBJECT
private slots:
    void putsReadingsIntoBrackets_data();
    void putsReadingsIntoBrackets();
};

void TestClipboard::putsReadingsIntoBrackets_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("html");
    QTest::addColumn<QString>("taken");
    const auto row = [](const char *name, const char *text, const char *html, const char *taken) {
        QTest::newRow(name) << QString(text) << QString(html) << QString(taken);
    };
    row("above words", "学校がっこうへ行いきます。",
        "<ruby style=\"a\">学校<rt style=\"b\">がっこう</rt></ruby><span>へ</span>"
        "<ruby>行<rt>い</rt></ruby>きます。",
        "学校(がっこう)へ行(い)きます。");
    row("above each letter", "東とう京きょう", "<ruby>東<rt>とう</rt>京<rt>きょう</rt></ruby>",
        "東(とう)京(きょう)");
    row("with brackets for other browsers", "母ははと",
        "<ruby><rb>母</rb><rp>(</rp><rt>はは</rt><rp>)</rp></ruby>と", "母(はは)と");
    row("left out by the browser", "学校へ", "<ruby>学校<rt>がっこう</rt></ruby>へ", "学校へ");
    row("the same word without it before", "母と母はは", "母と<ruby>母<rt>はは</rt></ruby>",
        "母と母(はは)");
    row("none", "a <rt>", "", "a <rt>");
}

void TestClipboard::putsReadingsIntoBrackets() {
    QFETCH(QString, text);
    QFETCH(QString, html);
    QMimeData copied;
    copied.setText(text);
    if (!html.isEmpty()) copied.setHtml(html);
    QTEST(copiedText(copied), "taken");
}

QTEST_GUILESS_MAIN(TestClipboard)
#include "test_clipboard.moc"
