/*
 * Passes lines with confused look-alike letters through withMeantLetters and compares the result
 * with the meant text. The later rows are correct already and must come back unchanged, which
 * keeps a new correction from spoiling good text. The second argument is the text before the line,
 * which can decide how its first letter is read.
 */
#include "host/picture_reader/similar_letters.h"
#include <QtTest>

class TestSimilarLetters : public QObject {
    Q_OBJECT
private slots:
    void correctsOnlyWhatIsMisread_data();
    void correctsOnlyWhatIsMisread();
};

void TestSimilarLetters::correctsOnlyWhatIsMisread_data() {
    QTest::addColumn<QString>("read");
    QTest::addColumn<QString>("meant");
    const auto is = [](const char *read, const char *meant) {
        QTest::newRow(read) << read << meant;
    };
    // At the start of a word, the long vowel mark ー is meant as the numeral 一; the rows after next
    // have the reverse, 一 after kana.
    is("ー日中、ーつだけ、ーか月", "一日中、一つだけ、一か月");
    is("ーロだけロールケーキ", "一口だけロールケーキ");
    is("は一い。も一、すご一い! え一と", "はーい。もー、すごーい! えーと");
    is("だめだよ一", "だめだよー");
    // Look-alikes read twice shrink to one: カ力 becomes 力.
    is("カ力仕事とニニ人とハ八百屋", "力仕事と二人と八百屋");
    is("タ方のロ紅", "夕方の口紅");
    is("12月25日 (金)", "12月25日(金)");
    is("営業時間 9:00 て 18:00 (月て金)", "営業時間 9:00〜18:00 (月〜金)");
    is("えっ! 2", "えっ!?");
    is("ぎゆゅうにゆゅう", "ぎゅうにゅう");
    is("もうちよつと", "もうちょっと");
    is("「おおヽ、勇者よヽうん<」", "「おお、勇者よ、うん。」");
    is("「問に合う。お洒を、問違えた」", "「間に合う。お酒を、間違えた」");
    is("体力が口復した", "体力が回復した");
    is("間1 水を飲 みますか", "問1 水を飲みますか");
    is("ニニつの窓が開さます。入っつて、行さなさい。月の未に",
        "二つの窓が開きます。入って、行きなさい。月の末に");
    for (const char *right :
        {"お客さまの未来、地獄さながらの未明、三つ", "読書 どくしょ", "質問に合うお洒落な答え",
            "カレー粉とメモ帳", "口から口へ", "データ力学", "三カ所で5カ月", "ハ長調", "私ハ人間ダ",
            "火曜日で終わって月曜日", "もう一度、あと一人、この一年、世界に一つ、月に一、二回",
            "その一、万が一のとき", "大陸下部の類を見ない曖昧な言葉、草木を殺した", "もう一",
            "また一からと一しょに", "03ー1234", "優くんと洋くんと関くん",
            "図書館と映画館、館をくまなく探し、館を買う", "区役所は23区の中にある",
            "鉄がない。鉄を使う", "種類の端を食べる", "この曲みたいな噂って、咳から？"})
        is(right, right);
}

void TestSimilarLetters::correctsOnlyWhatIsMisread() {
    QFETCH(QString, read);
    QTEST(withMeantLetters(read, "上の行"), "meant");
    // the rest of カレー粉
    QCOMPARE(withMeantLetters("ー粉を入れる", "玉ねぎとカレ"), "ー粉を入れる");
}

QTEST_APPLESS_MAIN(TestSimilarLetters)
#include "test_similar_letters.moc"
