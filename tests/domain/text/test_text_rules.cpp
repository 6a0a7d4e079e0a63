#include "domain/text/avatar_url.h"
#include "domain/text/kanji.h"
#include "domain/text/quelta_date.h"
#include "domain/text/romaji_kana.h"
#include <QtTest>

class TestTextRules : public QObject {
    Q_OBJECT
private slots:
    void writesRomajiAsKana_data();
    void writesRomajiAsKana();
    void convertsWhileTyping_data();
    void convertsWhileTyping();
    void resolvesAvatars_data();
    void resolvesAvatars();
    void writesDates();
    void knowsKanji();
    void writesKatakanaAsHiragana();
};

void TestTextRules::writesRomajiAsKana_data() {
    QTest::addColumn<QString>("kana");
    QTest::addColumn<QString>("hiragana");
    const auto row = [](const char *romaji, const char *kana, const char *hiragana = nullptr) {
        QTest::newRow(romaji) << QString(kana) << QString(hiragana ? hiragana : kana);
    };
    row("konnichiha", "こんにちは");
    row("kitte", "きって");
    row("matcha", "まっちゃ");
    row("zasshi", "ざっし");
    row("kin'en", "きんえん");
    row("kinen", "きねん");
    row("shinbun", "しんぶん");
    row("shimbun", "しんぶん");
    row("ko-hi-", "こーひー");
    row("2-3", "2-3");
    row("fikku", "ふぃっく");
    row("dhi xtu ltsu xya", "でぃ っ っ ゃ");
    row("KO-HI-", "コーヒー", "こーひー");
    row("KITTE", "キッテ", "きって");
    row("Tokyo", "ときょ");
    row("taberuPAN", "たべるパン", "たべるぱん");
    row("食beru カメラ", "食べる カメラ");
    row("ky", "ky");
    row("kony", "こny");
    row("tt", "tt");
    row("안녕 ab1", "안녕 あb1");
}

void TestTextRules::writesRomajiAsKana() {
    // "taberuPAN" ends in an N that could still begin a syllable
    const QString romaji = QTest::currentDataTag();
    QTEST(flushPendingKana(romajiToKana(romaji)), "kana");
    QTEST(flushPendingKana(romajiToKana(romaji, true), true), "hiragana");
}

void TestTextRules::convertsWhileTyping_data() {
    QTest::addColumn<QStringList>("shown");
    const auto row = [](const char *keys, const QStringList &shown) {
        QTest::newRow(keys) << shown;
    };
    row("konn", {"k", "こ", "こn", "こん"});
    row("konya", {"k", "こ", "こn", "こny", "こにゃ"});
    row("KONN", {"K", "コ", "コN", "コン"});
    row("kanji", {"k", "か", "かn", "かんj", "かんじ"});
    row("matcha", {"m", "ま", "まt", "まtc", "まtch", "まっちゃ"});
    row("nnnn", {"n", "ん", "んn", "んん"});
}

void TestTextRules::convertsWhileTyping() {
    QStringList shown;
    QString text;
    for (const char key : QByteArray(QTest::currentDataTag()))
        shown += text = typedToKana(QString(text + key));
    QTEST(shown, "shown");
}

void TestTextRules::resolvesAvatars_data() {
    QTest::addColumn<QString>("stored");
    QTest::addColumn<QString>("base");
    QTest::addColumn<QString>("address");
    QTest::newRow("none") << "" << "https://a.example" << "";
    QTest::newRow("path") << "/u/1.png" << "https://a.example" << "https://a.example/u/1.png";
    QTest::newRow("two slashes") << "/u/1.png" << "https://a.example/"
                                 << "https://a.example/u/1.png";
    QTest::newRow("no slash") << "u/1.png" << "https://a.example" << "https://a.example/u/1.png";
    QTest::newRow("address") << "https://b.example//1.png" << "https://a.example"
                             << "https://b.example//1.png";
}

void TestTextRules::resolvesAvatars() {
    QFETCH(QString, stored);
    QFETCH(QString, base);
    QTEST(resolveAvatarUrl(stored, base).value_or(""), "address");
}

void TestTextRules::writesDates() {
    QCOMPARE(formatQueltaDate(std::nullopt), "-");
    QCOMPARE(formatQueltaDate(DateTime::fromText("2026-03-07T00:30")), "2026. 3. 7.");
    qputenv("TZ", "Asia/Seoul");
    tzset();
    QCOMPARE(formatQueltaDate(DateTime::fromText("2026-12-31T16:00:00Z")), "2027. 1. 1.");
}

void TestTextRules::knowsKanji() {
    for (char32_t kanji : {0x3400, 0x4DBF, 0x4E00, 0x9FAF}) QVERIFY(isKanjiRune(kanji));
    for (char32_t other : {0x3005, 0x4DC0, 0x9FB0, 0xF900, 0x20000}) QVERIFY(!isKanjiRune(other));
    QVERIFY(hasKanji("お茶"));
    QVERIFY(!hasKanji("々コーヒー𠀀"));
}

void TestTextRules::writesKatakanaAsHiragana() {
    QCOMPARE(kataToHira("カタカナー ヴヶヷ 漢字"), "かたかなー ゔゖヷ 漢字");
}

QTEST_GUILESS_MAIN(TestTextRules)
#include "test_text_rules.moc"
