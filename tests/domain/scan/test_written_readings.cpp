/*
 * Checks that readings written beside words in a vocabulary list are found, whatever separates the
 * columns and whichever comes first. The other rows are sentences and lists without readings,
 * whose commas and blanks must not be taken for columns. Only the kana found are compared, in the
 * order of the text.
 */
#include "domain/scan/written_readings.h"
#include <QtTest>

class TestWrittenReadings : public QObject {
    Q_OBJECT
private slots:
    void findsReadingsOfList_data();
    void findsReadingsOfList();
};

void TestWrittenReadings::findsReadingsOfList_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("readings");
    const auto list = [](const char *separator) {
        return QString(
            "単語;Reading;Meaning\n公証人;こうしょうにん;notary\n食べ物;たべもの;food\n"
            "きれい;きれい;pretty\n人気;ひとけ;昨日・うちに・いた")
            .replace(";", separator);
    };
    // Swaps the first two columns of each line; MultilineOption lets the anchor match at every
    // line start. The pattern knows only semicolons, so the swap comes before the separator is
    // replaced.
    static const QRegularExpression columns(
        "^([^;]+);([^;]+)", QRegularExpression::MultilineOption);
    // The header gives no reading, and neither does きれい, whose two columns are the same.
    const QString all = "こうしょうにん たべもの ひとけ",
                  readingFirst = list(";").replace(columns, "\\2;\\1");
    for (const char *separator : {";", ",", ", ", "、", "\t", " | ", " - ", "\",\""}) {
        QTest::newRow(separator) << list(separator) << all;
        QTest::addRow("reading first %s", separator)
            << QString(readingFirst).replace(";", separator) << all;
    }
    // Quotes go around each line as well as between the columns, so the fields are quoted as in a
    // CSV export.
    QTest::newRow("quoted") << '"' + list("\";\"").replace("\n", "\"\n\"") + '"' << all;
    QTest::newRow("without meanings") << "猫,ねこ\n犬,いぬ\n馬,うま" << "ねこ いぬ うま";
    QTest::newRow("reading first, without meanings")
        << "うわて,上手\nかめい,仮名\nきかい,機会" << "うわて かめい きかい";
    // Lines may differ in their number of blanks, and きれい has only a Korean meaning beside it, so
    // it gives no reading.
    QTest::newRow("reading first, with blanks")
        << "つらい 辛い 괴롭다\nかめい  仮名  alias\nひとけ 人気 인기척\nきれい 예쁘다"
        << "つらい かめい ひとけ";
    QTest::newRow("sentences with blanks") << "ぼくは 今日 学校へ 行きました。\nともだちと 公園で "
                                              "あそんだ。\nそれから 家 に かえった。"
                                           << "";
    // One line may hold several pairs, and the same reading for two words is listed twice.
    QTest::newRow("pairs") << "きかい\t機会\tきかい\t機械" << "きかい きかい";
    // Kana beside kanji is not enough: きれい cannot be read from 美しい.
    QTest::newRow("synonyms") << "きれい\t美しい" << "";
    QTest::newRow("words only") << "猫,いぬ,馬" << "";
    QTest::newRow("sentences") << "先生、おはよう、元気？\n今日、うち、来る？\n"
                                  "はい、行きます。\n六時に、駅で、待っています。"
                               << "";
    QTest::newRow("interjections") << "ねえ、先生、どこ？\nうん、行く、行く。\nでも、今日、休み。\n"
                                      "さあ、駅まで行こう。"
                                   << "";
    QTest::newRow("Western commas") << "昨日, うち, 駅\n今日は, きみ, 誰？\n明日も雨, たぶん, だ。"
                                    << "";
}

void TestWrittenReadings::findsReadingsOfList() {
    QFETCH(QString, text);
    QStringList readings;
    for (const auto &reading : writtenReadings({text}).readings) readings += reading.kana;
    QTEST(readings.join(' '), "readings");
}

QTEST_GUILESS_MAIN(TestWrittenReadings)
#include "test_written_readings.moc"
