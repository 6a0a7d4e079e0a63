#include "domain/scan/extracted_word.h"
#include "domain/scan/deinflection.h"
#include <QtTest>

static DictionaryResult entry(const QString &id, const QStringList &forms,
    const QStringList &english, const QString &part = "n") {
    DictionaryResult entry{.id = id,
        .jlpt = {"jlpt-n3"},
        .senses = {{.englishDefinitions = english, .partsOfSpeech = {part}}}};
    // such as "猫/ねこ", or "ねこ" for kana only
    for (const QString &form : forms) {
        const QStringList parts = form.split('/');
        entry.japanese += {parts.last(), parts.size() > 1 ? std::optional(parts[0]) : std::nullopt};
    }
    return entry;
}

class TestExtractedWord : public QObject {
    Q_OBJECT
private slots:
    void scoresForms_data();
    void scoresForms();
    void matchesInflectedWordsOnly_data();
    void matchesInflectedWordsOnly();
    void selectsBestEntry();
    void usesMeaningOfSelectedEntry();
    void localizesMeanings();
};

void TestExtractedWord::scoresForms_data() {
    QTest::addColumn<QString>("term");
    QTest::addColumn<QString>("word");
    QTest::addColumn<QString>("reading");
    QTest::addColumn<int>("entry");
    QTest::addColumn<int>("score");
    QTest::newRow("inflected") << "食べました" << "食べる" << "たべる" << 0 << 106;
    QTest::newRow("same") << "学生" << "学生" << "がくせい" << 0 << 157;
    QTest::newRow("same reading") << "がくせい" << "学生" << "がくせい" << 2 << 127;
    QTest::newRow("far down the list") << "学生" << "学生" << "がくせい" << 12 << 147;
    QTest::newRow("single kanji") << "猫" << "猫" << "ねこ" << 0 << 136;
}

void TestExtractedWord::scoresForms() {
    QFETCH(QString, term);
    QFETCH(QString, word);
    QFETCH(QString, reading);
    QFETCH(int, entry);
    QTEST(scoreDictionaryCandidate(possibleBaseForms(term), word, reading, entry), "score");
}

void TestExtractedWord::matchesInflectedWordsOnly_data() {
    QTest::addColumn<QString>("form");
    QTest::addColumn<bool>("allowed");
    const auto row = [](const char *term, const char *form, bool allowed) {
        QTest::newRow(term) << QString(form) << allowed;
    };
    row("書いています", "書く/かく", true);
    row("読める", "読む/よむ", true);
    row("お忙しい", "忙しい/いそがしい", true);
    row("たべもの", "食べ物/たべもの", true);
    row("ネコ", "猫/ねこ", true);
    row("東京都", "東/ひがし", false);
    row("駐輪", "駐車場/ちゅうしゃじょう", false);
    row("大学", "大学生/だいがくせい", false);
    row("コーヒ", "コーヒー", false);
}

void TestExtractedWord::matchesInflectedWordsOnly() {
    QFETCH(QString, form);
    QTEST(toExtractedWord({.base = QTest::currentDataTag()}, {entry("1", {form}, {"x"})}, "en")
              .entryId.has_value(),
        "allowed");
}

void TestExtractedWord::selectsBestEntry() {
    const auto chosen = [](const QString &term, const QList<DictionaryResult> &entries) {
        return *toExtractedWord({.base = term}, entries, "en").entryId;
    };
    QCOMPARE(chosen("猫", {entry("whole", {"猫背/ねこぜ"}, {}), entry("same", {"猫/ねこ"}, {})}),
        "same");
    QCOMPARE(chosen("かみ", {entry("first", {"紙/かみ"}, {}), entry("second", {"神/かみ"}, {})}),
        "first");
    QCOMPARE(
        chosen("かみ", {entry("suffix", {"紙/かみ"}, {}, "suf"), entry("noun", {"神/かみ"}, {})}),
        "noun");

    QCOMPARE(chosen("しかし",
                 {entry("however", {"然し/しかし"}, {}), entry("longer", {"私窩子/しかし"}, {})}),
        "however");

    const QList<DictionaryResult> hands{
        entry("humble position", {"下手/したて"}, {}), entry("unskilled", {"下手/へた"}, {})};
    QCOMPARE(chosen("下手", hands), "humble position");
    for (const QString said : {"へた", "ヘタ"})
        QCOMPARE(
            toExtractedWord({.base = "下手", .reading = said}, hands, "en").entryId, "unskilled");

    const ExtractedWord unknown =
        toExtractedWord({.base = "東京都"}, {entry("1", {"東/ひがし"}, {"east"})}, "en");
    QCOMPARE(unknown, ExtractedWord{.term = "東京都"});
    QCOMPARE(toExtractedWord({.base = "猫"}, {entry("", {"猫/ねこ"}, {"cat"})}, "en").entryId,
        std::nullopt);
}

void TestExtractedWord::usesMeaningOfSelectedEntry() {
    const ExtractedWord word = toExtractedWord({.base = "食べました"},
        {entry("1", {"まし"}, {"better"}),
            entry("2", {"喰べる/たべる", "食べる/たべる"}, {"to eat"})},
        "en");
    QCOMPARE(word,
        (ExtractedWord{.term = "食べる",
            .reading = "たべる",
            .meaning = "to eat",
            .jlpt = 3,
            .entryId = "2",
            .inEntry = word.inEntry}));
}

void TestExtractedWord::localizesMeanings() {
    DictionaryResult cat = entry("1", {"猫/ねこ"}, {"cat", "kitty", "feline", "shamisen"});
    QCOMPARE(toExtractedWord({.base = "猫"}, {cat}, "ko").meaning, "cat, kitty, feline");
    cat.senses[0].koreanDefinitions = {"고양이"};
    QCOMPARE(toExtractedWord({.base = "猫"}, {cat}, "ko").meaning, "고양이");
    QCOMPARE(toExtractedWord({.base = "猫"}, {cat}, "en").meaning, "cat, kitty, feline");
    cat.senses.clear();
    QCOMPARE(toExtractedWord({.base = "猫"}, {cat}, "ko").meaning, "");
}

QTEST_GUILESS_MAIN(TestExtractedWord)
#include "test_extracted_word.moc"
