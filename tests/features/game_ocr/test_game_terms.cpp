#include "game_terms.h"
#include "native/game_ocr/game_term.h"
#include <QtTest>

static JapaneseForm form(const char *word, const char *reading) { return {.reading = reading, .word = ifAny(word)}; }

class TestGameTerms : public QObject {
    Q_OBJECT
private slots:
    void writesTextsAlike_data();
    void writesTextsAlike();
    void joinsWrappedRows_data();
    void joinsWrappedRows();
    void choosesEntriesAsWritten_data();
    void choosesEntriesAsWritten();
    void knowsWhatMayBeAWord();
};

void TestGameTerms::writesTextsAlike_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("normal");
    QTest::addColumn<QString>("identity");
    QTest::newRow("letters apart") << "ス テ ー タ ス" << "ステータス" << "ステータス";
    QTest::newRow("words apart") << "こんにちは 世界" << "こんにちは 世界" << "こんにちは世界";
    QTest::newRow("Latin letters") << "ＨＰ　 １０\r\n a あ い " << "HP 10\na あい" << "HP 10\na あい";
    QTest::newRow("digits") << "HP10" << "HP10" << "HP10";
}

void TestGameTerms::writesTextsAlike() {
    QFETCH(QString, text);
    QTEST(normalizeGameOcrText(text), "normal");
    QTEST(gameOcrTextIdentity(text), "identity");
}

void TestGameTerms::joinsWrappedRows_data() {
    QTest::addColumn<QString>("rows");
    QTest::addColumn<QString>("text");
    QTest::newRow("within a word") << "私たちは来週、修学旅\n行に行く予定です。" << "私たちは来週、修学旅行に行く予定です。";
    QTest::newRow("a menu") << "はじめから\nつづきから\n設定" << "はじめから\nつづきから\n設定";
    QTest::newRow("after a sentence") << "約束の時間まで、あと少し。\n急ごう" << "約束の時間まで、あと少し。\n急ごう";
}

void TestGameTerms::joinsWrappedRows() {
    QFETCH(QString, rows);
    QTEST(joinWrappedRows(rows), "text");
}

void TestGameTerms::choosesEntriesAsWritten_data() {
    QTest::addColumn<QString>("term");
    QTest::addColumn<QString>("reading");
    QTest::addColumn<QList<JapaneseForm>>("forms");  // of an entry each
    QTest::addColumn<QStringList>("chosen");
    using Forms = QList<JapaneseForm>;
    QTest::newRow("not what only sounds alike") << "さっき" << "サッキ" << Forms{form("殺気", "さっき"), form("", "さっき")} << QStringList{"さっき"};
    QTest::newRow("as the text reads it") << "父" << "チチ" << Forms{form("父", "ふ"), form("父", "ちち"), form("父", "てて")} << QStringList{"父/ちち"};
    QTest::newRow("all where no reading fits") << "家" << "カ" << Forms{form("家", "いえ"), form("家", "うち")} << QStringList{"家/いえ", "家/うち"};
    QTest::newRow("written in kana, which the dictionary doesn't know") << "いく" << "イク" << Forms{form("行く", "いく"), form("逝く", "いく")} << QStringList{"行く/いく"};
    QTest::newRow("what looks the same, once") << "ある" << "アル" << Forms{form("", "ある"), form("", "ある")} << QStringList{"ある"};
    QTest::newRow("a whole text that only sounds like a word") << "いくよ" << "" << Forms{form("幾夜", "いくよ")} << QStringList{};
}

void TestGameTerms::choosesEntriesAsWritten() {
    QFETCH(QList<JapaneseForm>, forms);
    QFETCH(QString, term);
    QFETCH(QString, reading);
    QList<DictionaryResult> entries;
    for (const JapaneseForm &form : forms) entries += {.japanese = {form}};
    QStringList chosen;
    for (const DictionaryResult &entry : entriesInText(term, reading, entries))
        chosen += entry.japanese[0].word ? *entry.japanese[0].word + '/' + entry.japanese[0].reading : entry.japanese[0].reading;
    QTEST(chosen, "chosen");

    // The form that stands in the text is the entry's first: コーヒー, not 珈琲.
    const DictionaryResult coffee{.japanese = {form("珈琲", "コーヒー"), form("", "コーヒー")}};
    QCOMPARE(entriesInText("コーヒー", "コーヒー", {coffee}).value(0).japanese.value(0), form("", "コーヒー"));

    const DictionaryResult trace{.japanese = {form("跡", "あと")}, .jlpt = {"jlpt-n1"}}, after{.japanese = {form("後", "あと")}, .jlpt = {"jlpt-n5"}};
    QCOMPARE(entriesInText("あと", "アト", {trace, after}), QList{after});
}

void TestGameTerms::knowsWhatMayBeAWord() {
    for (const char *word : {"食べる", "ドラゴン・クエスト", "Tシャツ", "人々"}) QVERIFY2(validGameTerm(word), word);
    for (const QString &other : {QString("HP"), QString("食べ る"), QString(), QString("。"), QString(51, u'語')}) QVERIFY2(!validGameTerm(other), qPrintable(other));
}

QTEST_MAIN(TestGameTerms)
#include "test_game_terms.moc"
