/*
 * Checks how word candidates are ranked, thinned out and marked as guesses for a preview, and
 * where their terms stand in the source text. The ranking tests compare only the order of the
 * terms, joined by blanks, so a dropped word shows as a missing one. The span tests write each
 * line's ranges as "start-end", with lines parted by a bar and unmatched terms at the end.
 */
#include "domain/scan/preview_ranking.h"
#include "domain/scan/source_spans.h"
#include <QtTest>

// A word with a reading, a meaning and an entry counts as resolved. Tests that need an unresolved
// one leave these fields out.
static ExtractedWord known(const QString &term, std::optional<int> jlpt = {}) {
    return {
        .key = term, .term = term, .reading = "r", .meaning = "m", .jlpt = jlpt, .entryId = "1"};
}

static QString terms(const QList<ExtractedWord> &words) {
    QStringList all;
    for (const ExtractedWord &word : words) all += word.term;
    return all.join(' ');
}

class TestScanPreview : public QObject {
    Q_OBJECT
private slots:
    void ranksCandidates();
    void dropsFragmentsAndDoubtfulWords();
    void keepsOwnedWords();
    void tellsGuesses();
    void locatesWordsInText_data();
    void locatesWordsInText();
};

void TestScanPreview::ranksCandidates() {
    const ExtractedWord bare{.key = "1", .term = "図書館"}, owned{.term = "先生", .owned = true};
    // Level 5 comes first in the order given, and 学校 appears once despite its two levels. Of the
    // two words without a level the longer goes first, and the unresolved 図書館 comes last.
    QCOMPARE(terms(rerankWords({bare, known("たのしい"), known("学校", 5), known("先生", 5),
                 known("ひこうきぐもがとぶよ"), known("学校", 1)})),
        "学校 先生 ひこうきぐもがとぶよ たのしい 図書館");
    // 先生 has no entry either, but it is owned and therefore stays.
    QCOMPARE(terms(dropUnresolved({bare, known("学校"), owned})), "学校 先生");
}

void TestScanPreview::dropsFragmentsAndDoubtfulWords() {
    // 図 and まわり vanish inside longer candidates, while 図書館 stays although 図書館員 contains it.
    QCOMPARE(terms(rerankWords({known("図書館員"), known("図"), known("図書館"), known("まわり"),
                 known("ひまわり")})),
        "図書館員 図書館 ひまわり");
    // An exact match saves words that would otherwise go: 光 inside 光合成, and トイレ, which has no
    // level.
    ExtractedWord light = known("光"), toilet = known("トイレ");
    light.matchSource = toilet.matchSource = MatchSource::Exact;
    QCOMPARE(terms(rerankWords({known("光合成"), light})), "光合成 光");
    // At the same level カメラ with three letters is dropped and テーブル with four is kept; アパート has
    // four but no level.
    QCOMPARE(terms(rerankWords({toilet, known("カメラ", 5), known("アパート"), known("テーブル", 5),
                 {.key = "1", .term = "猫"}, known("犬"), {.term = ""}})),
        "犬 テーブル トイレ");
}

void TestScanPreview::keepsOwnedWords() {
    // Unowned, カメラ would be unresolved and 図 a fragment of 図書館. Owned words survive both, but rank
    // behind the resolved word.
    const ExtractedWord camera{.key = "1", .term = "カメラ", .owned = true},
        picture{.key = "2", .term = "図", .owned = true};
    QCOMPARE(terms(rerankWords({camera, picture, known("図書館")})), "図書館 カメラ 図");
}

void TestScanPreview::tellsGuesses() {
    QVERIFY(isGuess(known("席")));
    QVERIFY(!isGuess(known("避難所")));
    ExtractedWord snow = known("雪", 5);
    QVERIFY(!isGuess(snow));
    snow.isContradicted = true;  // by 천둥 beside it
    QVERIFY(isGuess(snow));
}

void TestScanPreview::locatesWordsInText_data() {
    QTest::addColumn<QString>("terms");
    QTest::addColumn<QList<TermSpan>>("spans");
    QTest::addColumn<QString>("found");
    // The end is exclusive: 2 to 5 on the second line covers 食べた.
    const auto span = [](int line, int start, int end) {
        return TermSpan{.end = end, .line = line, .start = start, .term = "食べる"};
    };
    const QList<TermSpan> none;
    QTest::newRow("told by the server")
        << "食べる" << QList{span(1, 2, 5), span(0, 1, 3)} << "1-3 | 2-5";
    // An end of 99 is cut to the line's length of 4. Spans that start beyond the line or name a
    // line that does not exist are ignored.
    QTest::newRow("beyond the end")
        << "食べる" << QList{span(0, 2, 99), span(0, 50, 60), span(2, 0, 1), span(-1, 0, 1)}
        << "2-4 | ";
    // With no usable span the term is sought in the text, which has 食べた but not 食べる.
    QTest::newRow("told wrongly") << "食べる" << QList{span(0, 9, 12)} << " |  unmatched 食べる";
    // Both 猫 and 犬 touch on the first line and merge into 0-3. 鳥 is listed twice but reported
    // once.
    QTest::newRow("sought") << "猫 犬 猫 鳥 鳥" << none << "0-3 | 0-1 unmatched 鳥";
    QTest::newRow("within each other") << "猫猫犬 猫" << none << "0-3 | 0-1";
    QTest::newRow("apart") << "猫 魚" << none << "0-2 3-4 | 0-1";
    // Splitting an empty string gives one empty term, which must be neither found nor reported as
    // unmatched.
    QTest::newRow("no words") << "" << none << " | ";
}

void TestScanPreview::locatesWordsInText() {
    QFETCH(QString, terms);
    QFETCH(QList<TermSpan>, spans);
    const SourceSpanIndex index =
        buildSourceSpans({"猫猫犬魚", "猫を食べた"}, terms.split(' '), spans);
    QStringList lines;
    for (const auto &ranges : index.lines) {
        QStringList line;
        for (const auto &[start, end] : ranges) line += QString("%1-%2").arg(start).arg(end);
        lines += line.join(' ');
    }
    QTEST(lines.join(" | ") +
            (index.unmatched.isEmpty() ? "" : " unmatched " + index.unmatched.join(' ')),
        "found");
}

QTEST_GUILESS_MAIN(TestScanPreview)
#include "test_scan_preview.moc"
