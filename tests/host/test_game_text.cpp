#include "domain/game_ocr/filled_page.h"
#include "domain/game_ocr/text_change_detector.h"
#include "host/screen/game_text.h"
#include <QtTest>

/// Recognized lines with their position: left, top, width, height.
static QString bodyOf(const QList<OcrLine> &lines) {
    QStringList texts;
    for (const OcrLine &line : gameBodyLines(lines)) texts += line.text;
    return texts.join('/');
}

class TestGameText : public QObject {
    Q_OBJECT
private slots:
    void joinsLines_data();
    void joinsLines();
    void detectsNewText_data();
    void detectsNewText();
    void findsLineAgain_data();
    void findsLineAgain();
    void findsNewSentences_data();
    void findsNewSentences();
};

void TestGameText::joinsLines_data() {
    QTest::addColumn<QList<OcrLine>>("lines");
    QTest::addColumn<QString>("body");
    const auto at = [](const char *text, double x, double y, double width, double height) {
        return OcrLine{text, 1, {x, y, width, height}};
    };
    const auto column = [](const char *text, double x, int length) {
        return OcrLine{text, 1, {x, 10, 20, double(length)}, true};
    };
    QTest::newRow("pieces of a row, read in any order")
        << QList{at("は", 130, 101, 20, 20), at("今日", 80, 100, 40, 20)} << "今日は";
    QTest::newRow("Latin letters keep their blank")
        << QList{at("HP", 10, 10, 30, 20), at("100", 60, 10, 30, 20)} << "HP 100";
    QTest::newRow("a silence has as many letters as before")
        << QList{at("……Ｌｖ．５", 10, 10, 90, 20)} << "……Lv.5";
    QTest::newRow("a cloud that looks like a line")
        << QList{at("ーーーーーーーー", 10, 10, 160, 20), at("コーヒー", 10, 50, 80, 20)}
        << "コーヒー";
    QTest::newRow("clouds that look like short lines")
        << QList{at("ーー", 10, 10, 40, 20), at("ー", 10, 50, 20, 20)} << "";
    QTest::newRow("the end of a word")
        << QList{at("熱いコーヒ", 10, 10, 100, 20), at("ー", 10, 50, 20, 20)} << "熱いコーヒ/ー";
    QTest::newRow("a quotation mark that looks like a letter")
        << QList{at("ミナ", 10, 10, 40, 20), at("Tお兄ちゃん、", 10, 50, 120, 20),
               at("早く起きて！」", 10, 90, 120, 20)}
        << "ミナ/「お兄ちゃん、/早く起きて!」";
    QTest::newRow("a letter") << QList{at("Tシャツと「本」", 10, 10, 160, 20)} << "Tシャツと「本」";
    QTest::newRow("question marks that look like digits")
        << QList{at("222", 10, 10, 60, 20), at("……誰 2", 10, 50, 100, 20)} << "??\?/……誰?";
    QTest::newRow("a number") << QList{at("残り 2", 10, 10, 60, 20)} << "残り 2";
    QTest::newRow("menus stay apart")
        << QList{at("はい", 10, 10, 40, 20), at("いいえ", 200, 10, 60, 20),
               at("戻る", 10, 50, 40, 20)}
        << "はい/いいえ/戻る";
    QTest::newRow("a reading above kanji")
        << QList{at("やくそく", 82, 86, 36, 10), at("約束の時間", 80, 100, 100, 20)}
        << "約束の時間";
    QTest::newRow("kana of the same size above")
        << QList{at("やくそく", 80, 78, 80, 20), at("約束の時間", 80, 100, 100, 20)}
        << "やくそく/約束の時間";
    QTest::newRow("small kana far above")
        << QList{at("やくそく", 82, 40, 36, 10), at("約束の時間", 80, 100, 100, 20)}
        << "やくそく/約束の時間";
    QTest::newRow("columns, from right to left")
        << QList{column("雨が降り出した", 100, 200), column("ので、駅前の", 70, 180),
               column("喫茶店へ", 40, 120)}
        << "雨が降り出した/ので、駅前の/喫茶店へ";
    QTest::newRow("a full stop that looks like a letter")
        << QList{column("雨が降り出した", 100, 200), at("O", 84, 152, 8, 8),
               column("ので、駅へ", 70, 140)}
        << "雨が降り出した/ので、駅へ";
}

void TestGameText::joinsLines() {
    QFETCH(QList<OcrLine>, lines);
    QFETCH(QString, body);
    QCOMPARE(bodyOf(lines), body);
}

void TestGameText::detectsNewText_data() {
    // "." when the image has stopped changing, "?" before an unreliable result, "=" if no more than
    // an icon has changed
    QTest::addColumn<QStringList>("readings");
    QTest::addColumn<QString>("news");  // for each result, whether it is new
    const QString line = "約束の時間まで、あと少し。";
    QTest::newRow("another line, and the first one again")
        << QStringList{line, "さあ、出発しよう!", line} << "111";
    QTest::newRow("blanks and marks don't count")
        << QStringList{line, "約束の 時間まで あと少し", line} << "100";
    QTest::newRow("a line becomes a question")
        << QStringList{"君も一緒に来る", "君も一緒に来る?", "君も一緒に来る", "君も一緒に来る?"}
        << "1100";
    QTest::newRow("a sign blinks")
        << QStringList{line, line + "マ", line, line + "マ", line, line + "ツ", line} << "1000000";
    QTest::newRow("a letter looks like another")
        << QStringList{line, "約束の時問まで、あと少し。", line, "約束の時問まで、あと小し。", line}
        << "10000";
    QTest::newRow("it was misread at first")
        << QStringList{"約束の時問まで、あと少し。", line, line, "約束の時問まで、あと少し。"}
        << "1010";
    QTest::newRow("a letter too many, of which the reader is unsure")
        << QStringList{line, "?約束のの時間まで、あと少し。", "?約束のの時間まで、あと少し。", "."}
        << "1000";
    QTest::newRow("letter by letter")
        << QStringList{"約束の", "約束の時間まで、あ", line.chopped(2), line, ".", "."} << "010100";
    QTest::newRow("the last letter comes alone")
        << QStringList{line.chopped(2), line, ".", "."} << "1010";
    QTest::newRow("the last letters come alone, beside a sign that blinks")
        << QStringList{"飲ませられ", "?飲ませられない", "."} << "101";
    QTest::newRow("the same, with a letter misread before")
        << QStringList{"約束の時問まで、あと少", "?約束の時間まで、あと少し。", "."} << "101";
    QTest::newRow("short texts may differ in one letter")
        << QStringList{"はい", ".", "いいえ", ".", "水", "水", "火", "火"} << "01010101";
    QTest::newRow("a sign blinks beside a short text")
        << QStringList{"はい", "はいマ", "はい", "はいマ", "はい"} << "00100";
    QTest::newRow("a cry beside a sign that blinks")
        << QStringList{"きゃっ!", ".", "=さきやゃっ!", "=きゃっ!", "=さやゃっ!", ".",
               "=さきやゃっ!", "=きゃっ!", "きゃー!", "."}
        << "0100000001";
    QTest::newRow("kana whose size is misread")
        << QStringList{"うふふっ。", "うふふつ。", "うふふっ。", "うふふつ。", "うふふっ。"}
        << "10000";
    QTest::newRow("a kana that looks like another")
        << QStringList{"いただきます!", "いただきます!", "いたださます!", "いたださます!",
               "いただきます!"}
        << "10000";
    QTest::newRow("a short answer after a silence")
        << QStringList{"カズキ：……", "カズキ：……", "カズキ：……", "カズキ：……", "カズキ：うん",
               "カズキ：うん"}
        << "010001";
    QTest::newRow("scenery looks like a letter")
        << QStringList{"", "コ", "", "皿", "二ー", "", "コ", ""} << "10000000";
    QTest::newRow("a line that is read in two ways again and again")
        << QStringList{"?醤油と胡板を入れて、鍋を播き混ぜる。",
               "?醤油と胡概を入れて、銅を揺き混ぜる。", "?醤油と胡概を入れて、銅を揺き混ぜる。",
               "?醤油と胡板を入れて、鍋を播き混ぜる。", "?醤油と胡板を入れて、鍋を播き混ぜる。"}
        << "10100";
    QTest::newRow("misread twice over a moving background")
        << QStringList{line, line, "約束の時問まで、あと少し。", "約束の時問まで、あと少し。", line,
               "?約来の時間まて、あとツ少し。", "?約束の時問まで、あと少し。", line}
        << "10000000";
    QTest::newRow("misread at first over a moving background")
        << QStringList{"?約来の時間まて、あとツ少し。", line, "?約束の時問まで、あと少し。", line,
               line, "?約来の時間まて、あとツ少し。"}
        << "110000";
    const QString herb = "勇者は薬草を手に入れた。", poison = "勇者は毒草を手に入れた。";
    QTest::newRow("lines that differ in a kanji over a moving background")
        << QStringList{herb, herb, herb, herb, poison, poison, poison, poison} << "10000010";
    QTest::newRow("lines that differ in a kanji")
        << QStringList{herb, ".", poison, ".", herb, ".", "", poison, ".", "", herb, "."}
        << "100101101101";
    QTest::newRow("a text box closes and opens")
        << QStringList{"", line, "", line, "", "さあ、出発しよう!"} << "111111";
}

void TestGameText::detectsNewText() {
    QFETCH(QStringList, readings);
    QFETCH(QString, news);
    TextChangeDetector known;
    QImage picture(9, 9, QImage::Format_RGB32);
    QString told;
    for (const QString &reading : readings) {
        if (reading != "." && !reading.startsWith('=')) picture.fill(uint(told.size()));
        told += (reading == "." ? known.isNewWhenStill()
                                : known.isNew(reading, !reading.startsWith('?'), picture))
            ? '1'
            : '0';
    }
    QCOMPARE(told, news);
}

void TestGameText::findsLineAgain_data() {
    QTest::addColumn<QStringList>("readings");  // as above; the last one is new
    QTest::addColumn<bool>("again");
    QTest::newRow("a short piece, misread")
        << QStringList{"端煽の炎が", "虹燃の炎が、微かに揺れている。"} << true;
    QTest::newRow("a longer piece") << QStringList{"彼女は輪を抱えて、雨の中を駆",
                                           "彼女は鞄を抱えて、雨の中を駆け出していった。"}
                                    << true;
    QTest::newRow("the whole line, misread at first")
        << QStringList{"約束の時問まで、あと少し。", "約束の時間まで、あと少し。", "."} << true;
    QTest::newRow("one kanji read otherwise while the line stands")
        << QStringList{"?彼は呆然と呟いた。そして去った。", ".", "彼は果然と呟いた。そして去った。",
               "."}
        << true;
    QTest::newRow("several kanji") << QStringList{"?醤油と胡板を入れて、鍋を播き混ぜる。", ".",
                                          "醤油と胡概を入れて、銅を揺き混ぜる。", "."}
                                   << true;
    QTest::newRow("another side") << QStringList{"勇者は右の扉を静かに開けた。", ".",
                                         "勇者は左の扉を静かに開けた。", "."}
                                  << false;
    const QString herb = "勇者は薬草を手に入れた。", poison = "勇者は毒草を手に入れた。";
    QTest::newRow("another thing") << QStringList{herb, ".", poison, "."} << false;
    QTest::newRow("another thing, after the text box was closed")
        << QStringList{'?' + herb, ".", "", poison, "."} << false;
    QTest::newRow("a pause after the speaker's name or a sentence")
        << QStringList{"カズキ", ".", "カズキ：はい。", ".", "カズキ：はい。そうです。"} << true;
    QTest::newRow("another sentence below, after the last letters came alone")
        << QStringList{"僕は駅まで走", "僕は駅まで走った。", ".", ".", ".", ".", ".",
               "僕は駅まで走った。改札の前に、彼女がいた。"}
        << false;
    QTest::newRow("the answer to a line, in the same words")
        << QStringList{"うん。", "うん。", ".", ".", ".", ".", ".", "うん？"} << false;
    QTest::newRow("another sentence, soon after")
        << QStringList{"カズキ：行く。", "カズキ：行くよ。", "."} << false;
    QTest::newRow("another line that begins alike")
        << QStringList{"そうだね", ".", "そうだよな、でも"} << false;
    QTest::newRow("another line that is nearly the same")
        << QStringList{"約束の時間まで、あと五分。", ".", "約束の時間まで、あと三分。", "."}
        << false;
    QTest::newRow("another line before the first one is complete")
        << QStringList{"約束の時間", "さあ、出発しよう!"} << false;
}

void TestGameText::findsLineAgain() {
    QFETCH(const QStringList, readings);
    TextChangeDetector known;
    bool isNews = false;
    for (const QString &reading : readings)
        isNews = reading == "." ? known.isNewWhenStill()
                                : known.isNew(reading, !reading.startsWith('?'));
    QVERIFY(isNews);
    QTEST(known.isSameLineAgain(), "again");
}

void TestGameText::findsNewSentences_data() {
    QTest::addColumn<QStringList>("pages");  // with "+" before the same line, read further
    QTest::addColumn<QString>("news");       // of the last page
    const QString village = "私がこの村に来たのは、十年ぶりの\nことだった。",
                  station = "駅前には誰もいない。", mina = "「おかえり、健太」";
    QTest::newRow("a sentence below") << QStringList{village, village + '\n' + station} << station;
    QTest::newRow("a sentence in the same row")
        << QStringList{village, village + station} << station;
    QTest::newRow("letter by letter, with a pause")
        << QStringList{village, village + "\n駅前", '+' + village + "\n駅前には、",
               village + '\n' + station}
        << station;
    QTest::newRow("shown again after it was hidden")
        << QStringList{village, village + '\n' + station, village + '\n' + station} << station;
    QTest::newRow("read otherwise")
        << QStringList{village + '\n' + station,
               "私がこの材に来たのは、十年ぷりの\nことだつた。\n駅前には誰もいない。\n" + mina}
        << mina;
    QTest::newRow("the rows above have scrolled away")
        << QStringList{village + '\n' + station, "ことだった。\n" + station + '\n' + mina} << mina;
    QTest::newRow("the same sentence again")
        << QStringList{village + "逃げろ!逃げろ!", village + "逃げろ!逃げろ!逃げろ!"} << "逃げろ!";
    QTest::newRow("beside a sign that blinks")
        << QStringList{village + "マ", village + '\n' + station + "マ"} << station + "マ";
    QTest::newRow("the last marks come late") << QStringList{village + "\n「どうして今ごろ…",
                                                     village + "\n「どうして今ごろ……」\n" + station}
                                              << station;
    QTest::newRow("the mark of a short question comes late")
        << QStringList{"「元気だった", "「元気だった？」\n" + station} << station;
    QTest::newRow("another page") << QStringList{village + '\n' + station, mina} << mina;
    QTest::newRow("a similar sentence before")
        << QStringList{"薬草を手に入れた。", "毒草を手に入れた。捨ててしまおう。"}
        << "毒草を手に入れた。捨ててしまおう。";
    QTest::newRow("a page that begins like an earlier one")
        << QStringList{"スライムのこうげき!", "スライムのこうげき!\n勇者は3のダメージ!",
               "勝利した!", "スライムのこうげき!\n勇者は5のダメージ!"}
        << "スライムのこうげき!\n勇者は5のダメージ!";
    QTest::newRow("another line below the same names")
        << QStringList{"第一章 ふたつの村の秘密\n健太\nえ。",
               "第一章 ふたつの村の秘密\n健太\n今日は寒いな。"}
        << "第一章 ふたつの村の秘密\n健太\n今日は寒いな。";
    QTest::newRow("after a short sentence")
        << QStringList{"そう……。", "そう……。寂しくなるわね。"} << "寂しくなるわね。";
    QTest::newRow("a sentence that begins with a silence")
        << QStringList{station, station + "\n「……聞こえる？」"} << "「……聞こえる？」";
    QTest::newRow("a silence in the same row")
        << QStringList{station, station + "……いや、いる。"} << "……いや、いる。";
    QTest::newRow("below small kana that were misread")
        << QStringList{"夜になった。", "夜になつた。\n星がきれいだった。"} << "星がきれいだった。";
    QTest::newRow("after a silence") << QStringList{"……。", "……。行こう。"} << "……。行こう。";
    QTest::newRow("a name that comes first")
        << QStringList{"武器屋の若い主人", "武器屋の若い主人\nいらっしゃい。"}
        << "武器屋の若い主人\nいらっしゃい。";
}

void TestGameText::findsNewSentences() {
    QFETCH(const QStringList, pages);
    FilledPage page;
    QString news;
    for (const QString &text : pages) {
        const bool isSameLineAgain = text.startsWith('+');
        news = page.newIn(isSameLineAgain ? text.mid(1) : text, isSameLineAgain);
    }
    QTEST(news, "news");
}

QTEST_MAIN(TestGameText)
#include "test_game_text.moc"
