#include "domain/scan/listed_words.h"
#include <QtTest>

/// Finds each word by its spelling and its reading.
static EntriesByItem dictionary() {
    static const char *words =
        "公証人/こうしょうにん 食べ物/たべもの 人気/にんき 人気/ひとけ 昨日/きのう 猫/ねこ 犬/いぬ "
        "馬/うま 上手/じょうず 上手/うわて 仮名/かな 仮名/かめい 機会/きかい 機械/きかい "
        "辛い/からい "
        "辛い/つらい 美しい/うつくしい 先生/せんせい 今日/きょう 家/うち 家/いえ 駅/えき 君/きみ "
        "全部/ぜんぶ 補償/ほしょう 保証/ほしょう 講師/こうし 教師/きょうし 帰る/かえる 蛙/かえる "
        "/すべて /きれい /おはよう /たぶん /でも";
    EntriesByItem entries;
    for (const QString &word : QString(words).split(' ')) {
        const QString spelling = word.section('/', 0, 0), reading = word.section('/', 1);
        DictionaryResult entry{.tags = QStringList("common")};
        entry.japanese = {{.reading = reading, .word = nonEmpty(spelling)}};
        if (!spelling.isEmpty()) entries[spelling] += entry;
        entries[reading] += entry;
    }
    return entries;
}

class TestListedWords : public QObject {
    Q_OBJECT
private slots:
    void findsReadingsOfList_data();
    void findsReadingsOfList();
    void keepsWhatAnAbbreviationMeans();
};

void TestListedWords::findsReadingsOfList_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("readings");
    const auto list = [](const char *separator) {
        return QString(
            "単語;Reading;Meaning\n公証人;こうしょうにん;notary\n食べ物;たべもの;food\n"
            "きれい;きれい;pretty\n人気;ひとけ;昨日・うちに・いた")
            .replace(";", separator);
    };
    static const QRegularExpression columns(
        "^([^;]+);([^;]+)", QRegularExpression::MultilineOption);
    const QString all = "こうしょうにん たべもの ひとけ",
                  readingFirst = list(";").replace(columns, "\\2;\\1");
    for (const char *separator : {";", ",", ", ", "、", "\t", " | ", " - ", "\",\""}) {
        QTest::newRow(separator) << list(separator) << all;
        QTest::addRow("reading first %s", separator)
            << QString(readingFirst).replace(";", separator) << all;
    }
    QTest::newRow("quoted") << '"' + list("\";\"").replace("\n", "\"\n\"") + '"' << all;
    QTest::newRow("without meanings") << "猫,ねこ\n犬,いぬ\n馬,うま" << "ねこ いぬ うま";
    QTest::newRow("reading first, without meanings")
        << "うわて,上手\nかめい,仮名\nきかい,機会" << "うわて かめい きかい";
    QTest::newRow("reading first, with blanks")
        << "つらい 辛い 괴롭다\nかめい  仮名  alias\nひとけ 人気 인기척\nきれい 예쁘다"
        << "つらい かめい ひとけ";
    QTest::newRow("sentences with blanks") << "ぼくは 今日 学校へ 行きました。\nともだちと 公園で "
                                              "あそんだ。\nそれから 家 に かえった。"
                                           << "";
    QTest::newRow("pairs") << "きかい\t機会\tきかい\t機械" << "きかい きかい";
    QTest::newRow("after the meaning") << "補償\t보상\tほしょう" << "ほしょう";
    QTest::newRow("of several words") << "講師・教師\tこうし・きょうし" << "こうし きょうし";
    QTest::newRow("before the kanji") << "かえる（帰る）: 돌아가다" << "かえる";
    QTest::newRow("in a row of its own") << "機会\n기회\nきかい\n犬\nいぬ\n개" << "きかい いぬ";
    QTest::newRow("in a list below sentences") << "昨日は先生と馬を見ました。それから駅まで歩いて帰"
                                                  "りました。\n機会\nきかい\n기회\n犬\nいぬ\n개"
                                               << "きかい いぬ";
    QTest::newRow("of a phrase")
        << "機会\tきかい\n講師\tこうし\n教師\tきょうし\n食べ物をやる\tたべものをやる"
        << "きかい こうし きょうし たべものをやる";
    QTest::newRow("sentences that end alike") << "食べ物をやる。ひまをやる。" << "";
    QTest::newRow("synonyms") << "きれい\t美しい\n全部\tすべて" << "";
    QTest::newRow("words only") << "猫,いぬ,馬" << "";
    QTest::newRow("sentences") << "先生、おはよう、元気？\n今日、うち、来る？\n"
                                  "はい、行きます。\n六時に、駅で、待っています。"
                               << "";
    QTest::newRow("interjections") << "ねえ、先生、どこ？\nうん、行く、行く。\nでも、今日、休み。\n"
                                      "さあ、駅まで行こう。"
                                   << "";
    QTest::newRow("Western commas") << "昨日, うち, 駅\n今日は, きみ, 誰？\n明日も雨, たぶん, だ。"
                                    << "";
    // takes minutes if each item is compared with all others again and again
    const QString spaced = QString("きかい あそんだ ").repeated(22) + '\n';
    QTest::newRow("a long text in spaced kana") << spaced.repeated(25) << "";
}

void TestListedWords::findsReadingsOfList() {
    QFETCH(QString, text);
    QStringList readings;
    for (const TermSpan &item : listedWords(listItems({text}), {text}, dictionary()).items)
        if (item.term.isEmpty()) readings += text.sliced(item.start, item.end - item.start);
    QTEST(readings.join(' '), "readings");
}

void TestListedWords::keepsWhatAnAbbreviationMeans() {
    const TermSpan tuesday{.end = 1, .line = 0, .start = 0, .term = "火曜日"};
    const ListedWords listed{.items = {{{.end = 1, .line = 0, .start = 0, .term = "火"}, true}}};
    QCOMPARE(
        withWholeWords({.spans = {tuesday}, .terms = {{.base = "火曜日"}}}, listed).terms[0].base,
        "火曜日");
}

QTEST_GUILESS_MAIN(TestListedWords)
#include "test_listed_words.moc"
