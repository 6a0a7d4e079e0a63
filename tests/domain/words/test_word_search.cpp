#include "data/api/word.h"
#include "domain/words/word_search.h"
#include <QtTest>

class TestWordSearch : public QObject {
    Q_OBJECT
private slots:
    void findsWords_data();
    void findsWords();
    void sortsAsDictionaries();
};

void TestWordSearch::findsWords_data() {
    QTest::addColumn<QString>("found");
    for (const auto &[query, found] :
        {std::pair("sea", "海 海産物 海藻 捜す"), {"house", "家 喫茶店 主婦"}, {"People", "女 母"},
            {"女", "女 女の子"}, {"んな", "女の子 女"}, {"ｵﾝﾅ", "女 女の子"}, {"onna", "女 女の子"},
            {"okasan", "母"}, {"onesan", "姉"}, {"tsuzukeru", "続ける"}, {"続けました", "続ける"},
            {"맛있는단어", "佳句"}, {"맛있는 단어", "佳句"}, {"뒤에붙다", "続ける"},
            {"사람", "人 母 いる"}, {"clothes", "服 着る"}, {"otoko", ""}})
        QTest::newRow(query) << QString(found);
}

void TestWordSearch::findsWords() {
    static const QList<WordResponse> words{
        {.meaning = "seaweed", .reading = "かいそう", .term = "海藻"},
        {.meaning = "to search", .reading = "さがす", .term = "捜す"},
        {.meaning = "sea food", .reading = "かいさんぶつ", .term = "海産物"},
        {.meaning = "ocean, sea", .reading = "うみ", .term = "海"},
        {.meaning = "housewife", .reading = "しゅふ", .term = "主婦"},
        {.meaning = "coffee house", .reading = "きっさてん", .term = "喫茶店"},
        {.meaning = "House; home", .reading = "いえ", .term = "家"},
        {.meaning = "girl", .reading = "おんなのこ", .term = "女の子"},
        {.meaning = "woman", .reading = "おんな", .tags = {"people"}, .term = "女"},
        {.meaning = "mother", .reading = "おかあさん", .tags = {"people"}, .term = "母"},
        {.meaning = "big sister", .reading = "おねえさん", .term = "姉"},
        {.meaning = "to continue, 뒤에 붙다", .reading = "つづける", .term = "続ける"},
        {.meaning = "(사람·동물이) 있다", .reading = "いる", .term = "いる"},
        {.meaning = "어머니", .reading = "はは", .tags = {"사람"}, .term = "母"},
        {.meaning = "사람", .reading = "ひと", .term = "人"},
        {.meaning = "to put on (shoes, clothes, etc.)", .reading = "きる", .term = "着る"},
        {.meaning = "clothes", .reading = "ふく", .term = "服"},
        {.meaning = "맛있는 단어", .reading = "かく", .term = "佳句"}};
    QStringList found;
    for (const WordResponse &word : WordSearch(QTest::currentDataTag()).matching(words))
        found += word.term;
    QTEST(found.join(' '), "found");
    QVERIFY(WordSearch("").matching(words).isSharedWith(words));
}

void TestWordSearch::sortsAsDictionaries() {
    const QString order =
        "あい アイス いえ こうえん コート ことば ビール びわ フォーク フォロー わ";
    QList<WordResponse> words;
    for (const QString &reading : order.split(' ')) words.prepend({.reading = reading});
    QStringList sorted;
    for (const WordResponse &word : inAlphabeticalOrder(words)) sorted += word.reading;
    QCOMPARE(sorted.join(' '), order);
}

QTEST_GUILESS_MAIN(TestWordSearch)
#include "test_word_search.moc"
