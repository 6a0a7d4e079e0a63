/*
 * Checks two ways of removing readings in parentheses from a text: one works from the text alone,
 * the other compares them with the furigana shown above the words. The second also counts the
 * furigana left, since a reading that contradicts them removes them instead. Rows give furigana as
 * short word=reading strings, which a helper turns into positions in the text.
 */
#include "domain/assistant/reading_annotations.h"
#include <QtTest>

/// The furigana of these words at all their positions: 市場=いちば.
static QList<ChatReading> readingsOf(const QString &text, const QStringList &words) {
    QList<ChatReading> readings;
    for (const QString &word : words) {
        const QString term = word.section('=', 0, 0);
        // The search resumes one character after each hit, so overlapping hits count too. A word
        // that does not occur adds nothing.
        for (qsizetype at = text.indexOf(term); at >= 0; at = text.indexOf(term, at + 1)) {
            ChatReading &reading = readings.emplaceBack();
            reading.start = int(at);
            // The end is exclusive: 市場 at the start of a text spans 0 to 2.
            reading.end = int(at + term.size());
            reading.term = term;
            reading.reading = word.section('=', 1);
        }
    }
    // Hits are collected word by word, so sorting is what puts them in text order.
    std::ranges::sort(readings, {}, &ChatReading::start);
    return readings;
}

class TestReadingAnnotations : public QObject {
    Q_OBJECT
private slots:
    void removedFromHistory_data() {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("sent");
        QTest::newRow("plain") << "漢字（かんじ）" << "漢字";
        QTest::newRow("after a space") << "食べる (たべる)" << "食べる";
        QTest::newRow("with Latin letters") << "日本 (にほん - nihon)" << "日本";
        QTest::newRow("bold") << "**勉強**（べんきょう）" << "**勉強**";
        QTest::newRow("no kanji") << "ひらがな（ひらがな）" << "ひらがな（ひらがな）";
        QTest::newRow("in code") << "`漢字（かんじ）`" << "`漢字（かんじ）`";
        QTest::newRow("a meaning") << "猫 (cat)" << "猫 (cat)";
        // Only the reading goes; the meaning keeps its parentheses.
        QTest::newRow("with a meaning") << "猫（ねこ、cat）" << "猫（cat）";
        // Here the readings are the point of the sentence: without them it would contrast 市場 with
        // itself.
        QTest::newRow("the text is about them") << "市場（しじば）가 아니라 市場（いちば）예요"
                                                << "市場（しじば）가 아니라 市場（いちば）예요";
    }
    void removedFromHistory() {
        QFETCH(QString, text);
        QTEST(withoutGeneratedPronunciations(text), "sent");
    }

    void replacedByFurigana_data() {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QStringList>("above");
        QTest::addColumn<QString>("read");
        QTest::addColumn<int>("shown");
        QTest::newRow("the same") << "学生（がくせい）です。" << QStringList{"学生=がくせい"}
                                  << "学生です。" << 1;
        QTest::newRow("in katakana")
            << "学生（ガクセイ）" << QStringList{"学生=がくせい"} << "学生" << 1;
        QTest::newRow("a date") << "8日（ようか）" << QStringList{"8日=ようか"} << "8日" << 1;
        QTest::newRow("behind other words")
            << "これは学生（がくせい）" << QStringList{"学生=がくせい"} << "これは学生" << 1;
        QTest::newRow("with kana") << "お茶（おちゃ）と食べる（たべる）"
                                   << QStringList{"茶=ちゃ", "食べ=たべ"} << "お茶と食べる" << 2;
        QTest::newRow("two readings, one word")
            << "日本語（にほんご）" << QStringList{"日本=にほん", "語=ご"} << "日本語" << 2;
        // Furigana over 日本 alone do not cover にほんご, so the parentheses stay and the partial
        // furigana go.
        QTest::newRow("half of it")
            << "日本語（にほんご）" << QStringList{"日本=にほん"} << "日本語（にほんご）" << 0;
        QTest::newRow("another one")
            << "市場（しじば）가 아니라 市場（いちば）예요" << QStringList{"市場=いちば"}
            << "市場（しじば）가 아니라 市場（いちば）예요" << 0;
        // しじょう contradicts いちば, so both 市場 lose their furigana, even the one far before the
        // parentheses. Only 広 keeps its own, hence 1.
        QTest::newRow("another one, later")
            << "市場が広がる。市場（しじょう）" << QStringList{"市場=いちば", "広=ひろ"}
            << "市場が広がる。市場（しじょう）" << 1;
        QTest::newRow("another one behind a word")
            << "学生と市場（しじば）" << QStringList{"学生=がくせい", "市場=いちば"}
            << "学生と市場（しじば）" << 1;
        // ば merely ends いちば, which is not enough to count as the same reading.
        QTest::newRow("the end of one")
            << "市場（ば）" << QStringList{"市場=いちば"} << "市場（ば）" << 0;
        QTest::newRow("of a quotation")
            << "「学生」（がくせい）と**『学生』** (がくせい)" << QStringList{"学生=がくせい"}
            << "「学生」と**『学生』**" << 2;
        QTest::newRow("with Latin letters")
            << "東京 (とうきょう, Tōkyō)と勉強（べんきょう - benkyou）"
            << QStringList{"東京=とうきょう", "勉強=べんきょう"} << "東京と勉強" << 2;
        QTest::newRow("with a meaning")
            << "先生 (せんせい, teacher)と学生（がくせい: 학생）"
            << QStringList{"先生=せんせい", "学生=がくせい"} << "先生 (teacher)と学生（학생）" << 2;
        // The furigana agree with one of the listed readings and stay, but the parentheses also
        // stay because they name a second one.
        QTest::newRow("one of two") << "市場（いちば・しじょう）" << QStringList{"市場=いちば"}
                                    << "市場（いちば・しじょう）" << 1;
        // 行っ gets いっ at both places, yet the second is read おこなった, so neither keeps it.
        QTest::newRow("one of two, written with kana")
            << "行った（いった）と行った（おこなった）" << QStringList{"行っ=いっ"}
            << "行った（いった）と行った（おこなった）" << 0;
        QTest::newRow("nothing above")
            << "学生（がくせい）" << QStringList{} << "学生（がくせい）" << 0;
    }
    void replacedByFurigana() {
        QFETCH(QString, text);
        QFETCH(QStringList, above);
        const auto readings = readingsOf(text, above);
        QTEST(withoutRedundantReadings(text, readings), "read");
        // Both calls take the original text, because the positions in the readings were measured
        // in it.
        QTEST(int(readingsAbove(text, readings).readings.size()), "shown");
    }
};

QTEST_APPLESS_MAIN(TestReadingAnnotations)
#include "test_reading_annotations.moc"
