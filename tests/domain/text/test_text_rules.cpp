#include "core/japanese.h"
#include "domain/text/avatar_url.h"
#include "domain/text/hangul_reading.h"
#include "domain/text/quelta_date.h"
#include "domain/text/romaji_kana.h"
#include <QtTest>

class TestTextRules : public QObject {
    Q_OBJECT
private slots:
    void convertsRomajiToKana_data();
    void convertsRomajiToKana();
    void convertsWhileTyping_data();
    void convertsWhileTyping();
    void knowsReadingsInHangul();
    void resolvesAvatars_data();
    void resolvesAvatars();
    void formatsDates();
    void detectsKanji_data();
    void detectsKanji();
    void convertsKatakanaToHiragana();
    void comparesTextsAsPeopleTypeThem();
};

void TestTextRules::convertsRomajiToKana_data() {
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
    row("arigatō", "ありがとう");
    row("KŌHĪ", "コーヒー", "こーひー");
    row("KITTE", "キッテ", "きって");
    row("Tokyo", "ときょ");
    row("taberuPAN", "たべるパン", "たべるぱん");
    row("食beru カメラ", "食べる カメラ");
    row("ky", "ky");
    row("kony", "こny");
    row("tt", "tt");
    row("hello", "へllお");
    row("안녕 ab1", "안녕 あb1");
}

void TestTextRules::convertsRomajiToKana() {
    // the final N of "taberuPAN" could begin a syllable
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

void TestTextRules::knowsReadingsInHangul() {
    for (const char *reading : {"がっこう 각코우", "がっこう 갓코", "つくえ 쓰쿠에",
             "つくえ 츠쿠에", "せんせい 센세", "きょう 쿄우", "コーヒー 코히", "じゃあ 자아",
             "さんぽ 삼포", "かわいい 가와이이", "でんわ 뎅와"})
        QVERIFY2(
            isHangulReading(QString(reading).section(' ', 1), QString(reading).section(' ', 0, 0)),
            reading);
    for (const char *meaning :
        {"がっこう 학교", "コーヒー 커피", "さんぽ 산책", "は 이", "うんどう 운"})
        QVERIFY2(
            !isHangulReading(QString(meaning).section(' ', 1), QString(meaning).section(' ', 0, 0)),
            meaning);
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

void TestTextRules::formatsDates() {
    QCOMPARE(formatQueltaDate(std::nullopt), "-");
    QCOMPARE(formatQueltaDate(DateTime::fromText("2026-03-07T00:30")), "2026. 3. 7.");
    qputenv("TZ", "Asia/Seoul");
    tzset();
    QCOMPARE(formatQueltaDate(DateTime::fromText("2026-12-31T16:00:00Z")), "2027. 1. 1.");
}

void TestTextRules::detectsKanji_data() {
    QTest::addColumn<char16_t>("letter");
    QTest::addColumn<bool>("inText");
    QTest::addColumn<bool>("toLearn");
    QTest::addColumn<bool>("toRead");
    QTest::newRow("first") << u'\u4E00' << true << true << true;
    QTest::newRow("last that is common") << u'\u9FAF' << true << true << true;
    QTest::newRow("after it") << u'\u9FB0' << true << false << false;
    QTest::newRow("last of all") << u'\u9FFF' << true << false << false;
    QTest::newRow("first rare one") << u'\u3400' << true << true << false;
    QTest::newRow("last rare one") << u'\u4DBF' << true << true << false;
    QTest::newRow("hexagram") << u'\u4DC0' << false << false << false;
    QTest::newRow("repeat mark") << u'々' << false << false << true;
    QTest::newRow("closing mark") << u'〆' << false << false << true;
    QTest::newRow("kana") << u'か' << false << false << false;
    QTest::newRow("compatibility form") << u'\uF900' << false << false << false;
}

void TestTextRules::detectsKanji() {
    QFETCH(char16_t, letter);
    QTEST(isKanji(letter), "inText");
    QTEST(isKanjiToLearn(letter), "toLearn");
    QTEST(needsReading(letter), "toRead");
    static const QRegularExpression kanji(QString("[") + kanjiRange + ']');
    QTEST(QString(QChar(letter)).contains(kanji), "inText");
}

void TestTextRules::convertsKatakanaToHiragana() {
    QCOMPARE(kataToHira("カタカナー ヴヶヷ 漢字"), "かたかなー ゔゖヷ 漢字");
}

void TestTextRules::comparesTextsAsPeopleTypeThem() {
    for (const char *typed : {"～てもいい", "~てもいい"})
        QCOMPARE(searchKey(typed), searchKey("〜てもいい"));
    QCOMPARE(searchKey("맛있는 단어, Set 1"), searchKey("맛있는단어, set 1"));
    QCOMPARE(soundKey("とうきょう つづく こーひー おねえさん せんせい"),
        "ときょ つずく こひ おねさん せんせい");
}

QTEST_GUILESS_MAIN(TestTextRules)
#include "test_text_rules.moc"
