#include "domain/game_ocr/game_term.h"
#include "domain/scan/entry_texts.h"
#include "features/game_ocr/words/game_terms.h"
#include "features/game_ocr/words/game_text_search.h"
#include "features/game_ocr/words/text_corrections.h"
#include "learner.h"
#include "result_of.h"
#include "session.h"

class TestGameTerms : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void normalizesText_data();
    void normalizesText();
    void detectsWords();
    void learnsCorrections_data();
    void learnsCorrections();
    void findsWordsOfLines_data();
    void findsWordsOfLines();
    void findsWordThatIsReadSo();

private:
    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestGameTerms::initTestCase() { learner_ = std::make_unique<Learner>(server_, Demo); }

void TestGameTerms::normalizesText_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("normal");
    QTest::addColumn<QString>("identity");
    QTest::newRow("letters apart") << "ス テ ー タ ス" << "ステータス" << "ステータス";
    QTest::newRow("words apart") << "こんにちは 世界" << "こんにちは 世界" << "こんにちは世界";
    QTest::newRow("Latin letters")
        << "ＨＰ　 １０\r\n a あ い " << "HP 10\na あい" << "HP 10\na あい";
    QTest::newRow("digits") << "HP10" << "HP10" << "HP10";
    QTest::newRow("counters") << "９ 月１ 日、５ 年前に ３ 人で" << "9月1日、5年前に 3人で"
                              << "9月1日、5年前に 3人で";
    QTest::newRow("words behind digits")
        << "３０　かいふく ２ 人間 １ 日本" << "30 かいふく 2 人間 1 日本"
        << "30 かいふく 2 人間 1 日本";
}

void TestGameTerms::normalizesText() {
    QFETCH(QString, text);
    QTEST(normalizeGameOcrText(text), "normal");
    QTEST(gameOcrTextIdentity(text), "identity");
}

void TestGameTerms::detectsWords() {
    for (const char *word : {"食べる", "ドラゴン・クエスト", "Tシャツ", "人々"})
        QVERIFY2(validGameTerm(word), word);
    for (const QString &other :
        {QString("HP"), QString("食べ る"), QString(), QString("。"), QString(51, u'語')})
        QVERIFY2(!validGameTerm(other), qPrintable(other));
}

void TestGameTerms::learnsCorrections_data() {
    QTest::addColumn<QString>("shown");
    QTest::addColumn<QString>("edited");
    QTest::addColumn<QString>("next");
    QTest::addColumn<QString>("corrected");
    QTest::newRow("a name") << "獲\nおはよう。" << "猫\nおはよう。" << "獲\n行こう。"
                            << "猫\n行こう。";
    QTest::newRow("a letter") << "喫茶居で待つ。" << "喫茶店で待つ。" << "喫茶居で待つ。\n先に帰る"
                              << "喫茶店で待つ。\n先に帰る";
    QTest::newRow("another text") << "はい" << "猫" << "はい" << "はい";
    QTest::newRow("another direction")
        << "右へ行く。" << "左へ行く。" << "右へ行く。" << "右へ行く。";
    QTest::newRow("a part") << "村人が薬草をくれた。" << "薬草をくれた。" << "村人が薬草をくれた。"
                            << "村人が薬草をくれた。";
}

void TestGameTerms::learnsCorrections() {
    QFETCH(QString, shown);
    QFETCH(QString, edited);
    QFETCH(QString, next);
    TextCorrections corrections;
    corrections.learn(shown, edited);
    QTEST(corrections.corrected(next), "corrected");
}

/// Each line has a typical problem of segmentation or lookup. The expected words are in their
/// dictionary form.
void TestGameTerms::findsWordsOfLines_data() {
    QTest::addColumn<QString>("line");
    QTest::addColumn<QString>("words");
    const auto row = [](const char *kind, const char *line, const char *words) {
        QTest::newRow(kind) << QString(line) << QString(words);
    };
    row("all in kana", "ゆうしゃは　まほうのつるぎを　ぬいた！", "勇者 魔法 剣 抜く");
    row("a child", "おにいちゃん、どうぶつえんにいこうよ。", "お兄ちゃん 動物園 行く");
    row("a word that sounds like others", "きみは、もうかえるの？", "君 もう 帰る");
    row("words that mean a lot", "二人になった。いつか名前をつけて、ここにいる。",
        "二人 なる いつか 名前 付ける ここ いる");
    row("kana that the sentence explains", "うそをつくな！　かさをさして、はなをみよう。",
        "嘘をつく 傘 差す 花 見る");
    row("a sound", "びくびくするなよ。", "びくびく");
    row("what is counted", "矢を3本手に入れた。", "矢 本 手に入れる");
    row("sound-alikes that hardly anybody means", "いいんだよ。どうしたの？", "いい どう");
    row("what somebody can do", "この漢字、読める？　もう歩けない。", "この 漢字 読む もう 歩く");
    row("what somebody wants to do", "とりあえず、中に入ろう。", "とりあえず 中 入る");
    row("rough speech", "すげえ！　この肉、うめー！　わかんない。", "凄い この 肉 うまい 分かる");
    row("stressed words", "オレはバカじゃない。スゴイだろ？", "俺 ばか 凄い");
    row("new words", "スマホでアプリをググる。", "スマホ アプリ ググる");
    row("words with what is none by itself", "文化祭で、二十歳の被害者が三人。",
        "文化祭 二十歳 被害者 三人");
    row("numbers", "３匹の猫が二十分待った。", "匹 猫 分 待つ");
    row("a date", "4月8日は入学式だ。", "四月 八日 入学式");
    row("a menu in kana", "もちもの　しらべる　はなす", "持ち物 調べる 話す");
    row("forms of two verbs", "愛してる。お金が足りません。", "愛する お金 足りる");
    row("politely", "お忙しいところ、ありがとうございます。", "忙しい ありがとう");
    row("cries", "おっと、ふむ。よう！　いや、おい！", "おっと ふむ いや おい");
    row("old pronouns", "わしは知らぬ。そなたの名は？　せっしゃの刀だ。",
        "わし 知る そなた 名 拙者 刀");
    row("an order that is written like a suffix", "立て！", "立つ");
    row("a soup that sounds like hot water", "おかゆを作ったよ。", "粥 作る");
    row("a verb that somebody shortens", "なめんなよ。", "舐める");
    row("a polite word of one kanji", "お客さん、どちらまで？", "お客さん どちら");
    row("somebody who is called", "ケン！", "");
    row("a menu with a word that is read otherwise elsewhere", "戻る", "戻る");
    row("signs in narrow letters", "動くな!手を上げろ!", "動く 手 上げる");
}

void TestGameTerms::findsWordsOfLines() {
    QFETCH(QString, line);
    GameTextSearch search(learner_->app->session->api, line);
    const GameTextLookup found = resultOf(search.run());
    QStringList words;
    for (const DictionaryResult &entry : found.entries) words += entryTerm(entry);
    QTEST(words.join(' '), "words");
    QCOMPARE(found.missing + found.failed, QStringList());
}

/// Ten minutes aren't enough, nor is a street unpopular where nobody walks.
void TestGameTerms::findsWordThatIsReadSo() {
    GameTextSearch search(learner_->app->session->api, "あと十分で着くよ。人気のない道だ。");
    QStringList readings;
    for (const DictionaryResult &entry : resultOf(search.run()).entries)
        readings += entry.japanese[0].reading;
    QVERIFY2(readings.contains("じゅっぷん"), qPrintable(readings.join(' ')));
    QVERIFY2(readings.contains("ひとけ"), qPrintable(readings.join(' ')));
}

QTEST_MAIN(TestGameTerms)
#include "test_game_terms.moc"
