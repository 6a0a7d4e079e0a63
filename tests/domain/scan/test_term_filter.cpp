/*
 * Checks the rules that sort segmented terms into words, doubtful words and non-words. Rejection
 * names a reason and needs no dictionary, while doubtful terms are only flagged so that a
 * dictionary can settle them. Short katakana is judged separately, by how often it occurs in the
 * text.
 */
#include "domain/scan/term_filter.h"
#include <QtTest>

class TestTermFilter : public QObject {
    Q_OBJECT
private slots:
    void rejectsNonWords_data();
    void rejectsNonWords();
    void leavesDoubtfulWordsToDictionary();
    void countsTerms();
    void trustsShortKatakanaOnlyWhenRepeated();
};

void TestTermFilter::rejectsNonWords_data() {
    QTest::addColumn<QString>("terms");
    QTest::addColumn<int>("reason");
    const auto row = [](const char *name, const char *terms, RejectionReason reason) {
        QTest::newRow(name) << QString(terms) << int(reason);
    };
    // The reasons are compared as numbers, and -1 stands for a term that is not rejected.
    QTest::newRow("words") << "食べる 学校 猫 の 多い 新しい カメラ テーブル ひまわり 図書館員会ー "
                              "かきくけこ 女の子 アイウーエオ 勉強 ほか 特に 作る 言う これ すぐ"
                           << -1;
    row("no Japanese", "word 단어 ...", RejectionReason::NoJapanese);
    row("digits", "3月 第１章", RejectionReason::ContainsDigit);
    row("affixes", "お ご", RejectionReason::AffixOnly);
    row("inflections", "ない です た ました", RejectionReason::InflectionOnly);
    row("function words", "こと もの から", RejectionReason::FunctionWord);
    row("nothing but marks", "ー ｰ ーー", RejectionReason::NoisePattern);
}

void TestTermFilter::rejectsNonWords() {
    QFETCH(QString, terms);
    QFETCH(int, reason);
    for (const QString &term : terms.split(' ')) {
        const auto found = rejectionReason(term);
        QVERIFY2((found ? int(*found) : -1) == reason, qPrintable(term));
    }
    // Blanks are ignored, the ideographic one included: a term of nothing else is empty, and 食べる
    // is accepted with blanks inside.
    QCOMPARE(rejectionReason("　 "), RejectionReason::Empty);
    QCOMPARE(rejectionReason(" 食 べ　る"), std::nullopt);
}

void TestTermFilter::leavesDoubtfulWordsToDictionary() {
    const QString again = "ああ アアア あああい あいああ へへん かかかかかきき",
                  marks = "本ー 本・・ ～本 コーヒー ラーメン・ ーあいうえ イ・ロ・ハ";
    // words with a particle or suffix, and two words
    const QString more = "本を 学校に 学生から 特に 勉強する 会話し 本を読む 男と女達";
    // Doubtful and rejected must stay apart: a term that isNoWord also claimed would not reach the
    // dictionary.
    for (const QString &term : QStringList{again, marks, more}.join(' ').split(' '))
        QVERIFY2(isDoubtfulTerm(term) && !isNoWord(term), qPrintable(term));
    for (const char *term : {"食べる", "カメラ", "テーブル", "ひまわり", "図書館員会ー"})
        QVERIFY2(!isDoubtfulTerm(term), term);
}

void TestTermFilter::countsTerms() {
    // Empty terms are not counted.
    QCOMPARE(termCounts({"猫", "犬", "", "猫"}), (QHash<QString, int>{{"猫", 2}, {"犬", 1}}));
}

void TestTermFilter::trustsShortKatakanaOnlyWhenRepeated() {
    // The number is how often a term must occur to be kept: four times for one or two katakana,
    // three for three, two for four. Zero means that repetition does not matter, as for longer or
    // mixed terms and kanji.
    for (const auto &[term, needed] : {std::pair("ア", 4), {"アイ", 4}, {"アイウ", 3},
             {"アイウエ", 2}, {"アイウエオ", 0}, {"アい", 0}, {"猫", 0}}) {
        // Each threshold is tested from both sides: アイウ is kept at three occurrences and refused
        // at two. Terms that need none have no lower side to test.
        QVERIFY2(shouldKeepOcrTerm(term, {{term, needed}}), term);
        QVERIFY2(!needed || !shouldKeepOcrTerm(term, {{term, needed - 1}}), term);
    }
}

QTEST_GUILESS_MAIN(TestTermFilter)
#include "test_term_filter.moc"
