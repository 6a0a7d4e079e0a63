/*
 * Checks the grammar helpers: reading a JLPT level from a parameter, choosing between English and
 * Korean text, turning romaji into hiragana, and the table of godan verb forms.
 */
#include "domain/basics/grammar_tables.h"
#include "domain/basics/grammar_texts.h"
#include <QtTest>

class TestGrammarTexts : public QObject {
    Q_OBJECT
private slots:
    void levels();
    void prefersKorean();
    void readings_data();
    void readings();
    void conjugatesVerbs();
};

void TestGrammarTexts::levels() {
    for (const char *five : {"n5", "N5", "5"}) QCOMPARE(jlptLevelFromParam(five), 5);
    // The whole string has to match. "n5\n" guards against a pattern ending in $, which also
    // matches before a final newline.
    for (const char *none : {"n6", "n5 ", "n5\n", "n", "", "55", "foundation"})
        QVERIFY(!jlptLevelFromParam(none));
}

void TestGrammarTexts::prefersKorean() {
    QCOMPARE(grammarLocalized("After", "〜하고 나서 ", AppLocale::ko), "〜하고 나서 ");
    // A Korean text of blanks counts as missing and falls back to English, while the one above
    // keeps its trailing space.
    QCOMPARE(grammarLocalized("After", " ", AppLocale::ko), "After");
    QCOMPARE(grammarLocalized("After", "〜하고 나서", AppLocale::en), "After");
    QCOMPARE(grammarDisplayTitle("〜てから (te kara)", "", AppLocale::ko), "〜てから");
    // Only the romaji in parentheses is dropped, full-width or not; the kana in (て) belongs to the
    // title.
    QCOMPARE(
        grammarDisplayTitle("〜(て)から（te kara）", "〜하고 (나서)", AppLocale::en), "〜(て)から");
}

void TestGrammarTexts::readings_data() {
    QTest::addColumn<QString>("romaji");
    QTest::addColumn<QString>("hiragana");
    // A separate "wa" and the one in "dewa" become は, but the one inside "watashi" stays わ.
    QTest::newRow("は") << "watashi wa gakusei dewa arimasen" << "わたしはがくせいではありません";
    QTest::newRow("へ") << "gakkou e ikimasu" << "がっこうへいきます";
    QTest::newRow("を") << "Mado o akete, yasumimashou." << "まどをあけて、やすみましょう。";
    QTest::newRow("a loanword") << "Ke-ki o tabemasu." << "けーきをたべます。";
    // Without a space before it, the final "wa" becomes わ, and the "e" in "Ueda" is え, not へ.
    QTest::newRow("no particle") << "Konnichiwa, Ueda san!" << "こんにちわ、うえださん！";
    QTest::newRow("nothing") << "  " << "";
}

void TestGrammarTexts::readings() {
    QFETCH(QString, romaji);
    QTEST(grammarHiraganaReading(romaji), "hiragana");
}

void TestGrammarTexts::conjugatesVerbs() {
    QStringList rows;
    // Joining the four forms of a verb into one string lets a single comparison cover the forms,
    // their order and the number of rows.
    for (const auto &[dictionary, masu, te, ta] : godanConjugationTable())
        rows += dictionary + masu + te + ta;
    QCOMPARE(rows,
        QStringList({"書く書きます書いて書いた", "泳ぐ泳ぎます泳いで泳いだ",
            "話す話します話して話した", "待つ待ちます待って待った", "死ぬ死にます死んで死んだ",
            "遊ぶ遊びます遊んで遊んだ", "読む読みます読んで読んだ", "買う買います買って買った",
            "取る取ります取って取った"}));
}

QTEST_APPLESS_MAIN(TestGrammarTexts)
#include "test_grammar_texts.moc"
