/*
 * Checks that matchingEntries picks the dictionary entries meant by a segmented term, judging by
 * its reading, part of speech, spelling and learner's level. One helper turns compact strings into
 * entries, so that a row can hold a term, its candidates and the expected choice side by side. Two
 * tests take their term from termsInText instead, because there the text around the span has to
 * decide. The last test looks inside a single entry, at which of its senses comes first.
 */
#include "domain/scan/matching_entries.h"
#include "domain/scan/terms_in_text.h"
#include <QtTest>

/// Parses an entry such as "跡/あと/n2", "蛙,/かえる/n2" if it is also written in kana, or
/// "/さっき" for kana only. The part of speech may follow.
static DictionaryResult entry(const QString &text) {
    // Fields count by position, so an entry with a part of speech but no level needs an empty
    // third field: "代/だい//counter" gets the level "jlpt-" without a digit. The reading must be
    // there, as parts[1] is read unchecked.
    const QStringList parts = text.split('/');
    DictionaryResult entry{
        .jlpt = parts.size() > 2 ? QStringList{"jlpt-" + parts[2]} : QStringList()};
    entry.senses = {{.partsOfSpeech = parts.mid(3)}};
    // Splitting keeps empty parts: "蛙," yields 蛙 and a form without a word, and an empty field
    // still yields one form, which is how kana-only entries arise.
    for (const QString &word : parts[0].split(','))
        entry.japanese +=
            {.reading = parts[1], .word = word.isEmpty() ? std::nullopt : std::optional(word)};
    return entry;
}

class TestMatchingEntries : public QObject {
    Q_OBJECT
private slots:
    void disambiguatesWords_data();
    void disambiguatesWords();
    void disambiguatesVerbsByInflection();
    void readsKanaAsWritten();
    void prefersWhatIsSaid();
};

void TestMatchingEntries::disambiguatesWords_data() {
    QTest::addColumn<SegmentedTerm>("term");
    QTest::addColumn<QString>("entries");
    QTest::addColumn<QString>("chosen");
    // Candidates and choices are separated by blanks. A choice names the word and reading of the
    // entry's first form, or the reading alone if that form has no word.
    const auto row = [](const char *name, SegmentedTerm term, const char *entries,
                         const char *chosen) {
        QTest::newRow(name) << term << QString(entries) << QString(chosen);
    };
    row("as the text reads it", {"父", "名詞", "チチ"}, "父/ふ 父/ちち 父/てて", "父/ちち");
    // カ fits neither いえ nor うち, so both stay, in the dictionary's order.
    row("all where no reading fits", {"家", "名詞", "カ"}, "家/いえ 家/うち", "家/いえ 家/うち");
    row("a reading that nobody learns is a wrong one", {"土", "名詞", "ド"}, "土/つち/n3 土/ど",
        "土/つち");
    // Here the reading without a level beats the one at n3, the reverse of 土 above. The term's
    // reading is in hiragana here and in katakana there.
    row("as the text and the dictionary read it", {"手取り", "名詞", "てどり"},
        "手取り/てどり 手取り/てとり/n3", "手取り/てどり");
    row("no suffix", {"街", "名詞", "マチ"}, "街/がい/n3/suffix 街/まち", "街/まち");
    row("no other spelling", {"十分", "名詞", "ジュウブン"},
        "充分/じゅうぶん/n3 十分/じゅうぶん/n3", "十分/じゅうぶん");
    // The entry lists 珈琲 first. Expecting the bare reading means that the kana form has been moved
    // to the front.
    row("the form that stands there comes first", {"コーヒー", "名詞", "コーヒー"},
        "珈琲,/コーヒー/n5", "コーヒー");
    row("mostly written in kana", {"さっき", "名詞", "サッキ"}, "殺気/さっき/n2 /さっき/n2",
        "さっき");
    row("learnt first", {"あと", "名詞", "アト"}, "跡/あと/n2 後/あと/n5", "後/あと");
    row("the dictionary's first of one level", {"きみ", "名詞", "キミ"}, "君/きみ/n3 気味/きみ/n3",
        "君/きみ");
    row("an adverb", {"いつか", "副詞", "イツカ"}, "五日/いつか/n5 何時か,/いつか/n2/adv",
        "いつか");
    row("before a noun", {"あの", "連体詞", "アノ"}, "/あの/n5/interjection 彼の,/あの/n5/pre-noun",
        "あの");
    row("before a noun, not the common verb", {"ある", "連体詞", "アル"},
        "有る,/ある/n5/v5r-i 或る/ある/n3/adj-pn", "或る/ある");
    row("a counter", {"代", "助数詞", "ダイ"}, "代/よ/n2/noun 代/だい//counter", "代/だい");
    // Neither entry names a part of speech, so the senses cannot decide this row.
    row("a verb", {"かえる", "動詞", "カエル"}, "蛙,/かえる/n3 帰る/かえる/n5", "帰る/かえる");
    row("a verb that inflects so", {"きる", "一段動詞", "キル"}, "切る/きる/n5/v5 着る/きる/n2/v1",
        "着る/きる");
    row("no verb", {"よる", "名詞", "ヨル"}, "寄る/よる/n4 夜/よる/n5", "夜/よる");
    row("stressed", {"オレ", "名詞", "オレ"}, "/オレ 俺/おれ/n1", "俺/おれ");
    row("sounds", {"ゴクゴク", "副詞", "ゴクゴク"}, "極々/ごくごく/n2/adv /ごくごく//adv",
        "ごくごく");
    row("in katakana", {"アク", "名詞", "アク"}, "開く/あく/n5 悪/あく/n2", "悪/あく");
    // An empty choice means that no entry is returned, even though the reading fits.
    row("hardly anybody means it", {"びく", "名詞", "ビク"}, "魚籠/びく", "");
    row("a whole text that only sounds like a word", {"いくよ", "", ""}, "幾夜/いくよ", "");
}

void TestMatchingEntries::disambiguatesWords() {
    QFETCH(SegmentedTerm, term);
    QFETCH(QString, entries);
    QList<DictionaryResult> all;
    for (const QString &text : entries.split(' ')) all += entry(text);
    QStringList chosen;
    for (const DictionaryResult &entry : matchingEntries(term, all))
        chosen += entry.japanese[0].word ? *entry.japanese[0].word + '/' + entry.japanese[0].reading
                                         : entry.japanese[0].reading;
    QTEST(chosen.join(' '), "chosen");
}

void TestMatchingEntries::disambiguatesVerbsByInflection() {
    const QList<DictionaryResult> verbs{
        entry("居る,/いる/n5/ichidan verb"), entry("要る,/いる/n5/godan verb")};
    // The span ends before the inflection: い in いない can only be the stem of ichidan 居る, いら and いり
    // only forms of godan 要る. いるよ holds the plain form, which fits both verbs, and the first entry
    // is expected.
    for (const auto &[line, end, kanji] : {std::tuple("いない", 1, "居る"), {"いらない", 2, "要る"},
             {"いります", 2, "要る"}, {"いるよ", 2, "居る"}}) {
        const auto terms =
            termsInText({.spans = {{.end = end, .line = 0, .start = 0, .term = "いる"}},
                            .terms = {{"いる", "動詞", "いる"}}},
                {.lines = {line}});
        // The text is in kana, so the kana form comes first and the kanji second. value() gives an
        // empty default where nothing was found, so the comparison fails instead of the index.
        QCOMPARE(matchingEntries(terms[0], verbs).value(0).japanese.value(1).word, kanji);
    }
}

void TestMatchingEntries::readsKanaAsWritten() {
    // Only the misleading reading has a level, so choosing by level would give ごぶ. The span covers
    // ごふん in the text, and that has to win.
    const QList<DictionaryResult> entries{entry("五分/ごぶ/n1"), entry("五分/ごふん")};
    const auto terms = termsInText({.spans = {{.end = 3, .line = 0, .start = 0, .term = "五分"}},
                                       .terms = {{"五分", "副詞", "ごふん"}}},
        {.lines = {"ごふんです"}});
    QCOMPARE(matchingEntries(terms[0], entries).value(0).japanese[0].reading, "ごふん");
}

/// お休み is a holiday, but who says おやすみ goes to bed. Only the first sense has the Korean
/// meaning.
void TestMatchingEntries::prefersWhatIsSaid() {
    DictionaryResult rest = entry("お休み/おやすみ/n3");
    const DictionarySense holiday{.englishDefinitions = {"holiday"}, .partsOfSpeech = {"noun"}},
        night{.englishDefinitions = {"good night"}, .partsOfSpeech = {"expression"}};
    for (const auto &senses : {QList{holiday, night}, QList{night, holiday}}) {
        rest.senses = senses;
        // The meaning is set on whichever sense comes first in this round, and is expected on the
        // first sense of the result too, even if another sense has moved there.
        rest.senses[0].koreanDefinitions = {"휴일"};
        for (const auto &[pos, meaning] :
            {std::pair("感動詞", "good night"), {"名詞", "holiday"}}) {
            const auto found = matchingEntries({"おやすみ", pos, "おやすみ"}, {rest})[0].senses[0];
            QCOMPARE(found.englishDefinitions, QStringList{meaning});
            QCOMPARE(found.koreanDefinitions, QStringList{"휴일"});
        }
    }
}

// The class is declared in a source file, so moc's output is included below; without it the
// meta-object would be undefined at link time.
QTEST_GUILESS_MAIN(TestMatchingEntries)
#include "test_matching_entries.moc"
