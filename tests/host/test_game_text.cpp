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
};

void TestGameText::joinsLines_data() {
    QTest::addColumn<QList<OcrLine>>("lines");
    QTest::addColumn<QString>("body");
    const auto at = [](const QString &text, double x, double y, double width, double height) {
        return OcrLine{text, 1, {x, y, width, height}};
    };
    const auto column = [](const char *text, double x, int length) {
        return OcrLine{text, 1, {x, 10, 20, double(length)}, true};
    };
    QTest::newRow("pieces of a row, read in any order")
        << QList{at("は", 130, 101, 20, 20), at("今日", 80, 100, 40, 20)} << "今日は";
    QTest::newRow("words written in kana, with blanks")
        << QList{at("アルスは やくそうを", 10, 10, 200, 20), at("つかった。", 230, 10, 90, 20)}
        << "アルスは やくそうを つかった。";
    QTest::newRow("Latin letters keep their blank")
        << QList{at("HP", 10, 10, 30, 20), at("100", 60, 10, 30, 20)} << "HP 100";
    QTest::newRow("a silence has as many letters as before")
        << QList{at("……Ｌｖ．５", 10, 10, 90, 20)} << "……Lv.5";
    QTest::newRow("a cloud that looks like a line")
        << QList{at("ーーーーーーーー", 10, 10, 160, 20), at("コーヒー", 10, 50, 80, 20)}
        << "コーヒー";
    QTest::newRow("clouds that look like short lines")
        << QList{at("ーー", 10, 10, 40, 20), at("ー", 10, 50, 20, 20)} << "";
    QTest::newRow("a round shape below a line of a film")
        << QList{at("桜が咲く。", 10, 10, 100, 20), at("O", 300, 50, 20, 20)} << "桜が咲く。";
    QTest::newRow("a round shape beside it")
        << QList{at("桜が咲く。", 10, 10, 100, 20), at("O", 115, 10, 20, 20)} << "桜が咲く。";
    QTest::newRow("the end of a word")
        << QList{at("熱いコーヒ", 10, 10, 100, 20), at("ー", 10, 50, 20, 20)} << "熱いコーヒ/ー";
    QTest::newRow("a quotation mark that looks like a letter")
        << QList{at("ミナ", 10, 10, 40, 20), at("Tお兄ちゃん、", 10, 50, 120, 20),
               at("早く起きて！」", 10, 90, 120, 20)}
        << "ミナ/「お兄ちゃん、/早く起きて!」";
    QTest::newRow("one that looks like a line")
        << QList{at("|そうか。」", 10, 10, 100, 20)} << "「そうか。」";
    QTest::newRow("a letter") << QList{at("Tシャツと「本」", 10, 10, 160, 20)} << "Tシャツと「本」";
    for (const char *read : {"ま", "ま ま", "キネ", "本", "※ ", "*"})
        QTest::addRow("an asterisk that looks like %s", read)
            << QList{at(read + QString("「おお、"), 10, 10, 100, 20)} << "*「おお、";
    for (const char *name : {"キキ", "母", "本田", "まき"})
        QTest::addRow("%s, who speaks", name)
            << QList{at(name + QString("「おお、"), 10, 10, 100, 20)} << name + QString("「おお、");
    QTest::newRow("question marks that look like digits")
        << QList{at("222", 10, 10, 60, 20), at("……誰 2", 10, 50, 100, 20)} << "??\?/……誰?";
    QTest::newRow("dots that look like letters")
        << QList{at("……O", 10, 10, 60, 20), at("oooooo!", 10, 50, 100, 20),
               at("「coooo」", 10, 90, 100, 20)}
        << "……/……!/「……」";
    QTest::newRow("a sign that waits for the player")
        << QList{at("本当？", 10, 10, 60, 20), at("え？", 10, 50, 40, 20), at("1", 70, 50, 20, 20)}
        << "本当?/え?";
    QTest::newRow("one close to the text")
        << QList{at("行くぞ。マ", 10, 10, 100, 20)} << "行くぞ。";
    QTest::newRow("a number") << QList{at("残り 2", 10, 10, 60, 20)} << "残り 2";
    QTest::newRow("menus stay apart")
        << QList{at("はい", 10, 10, 40, 20), at("いいえ", 200, 10, 60, 20),
               at("戻る", 10, 50, 40, 20)}
        << "はい/いいえ/戻る";
    QTest::newRow("a reading above kanji")
        << QList{at("やくそく", 82, 86, 36, 10), at("約束の時間", 80, 100, 100, 20)}
        << "約束の時間";
    QTest::newRow("a reading above the first letter of its word")
        << QList{at("ゆうびんきょく", 76, 86, 84, 12), at("あの郵", 30, 100, 72, 22)} << "あの郵";
    QTest::newRow("a misread one whose box is too high")
        << QList{at("あんなしい(にん", 76, 83, 80, 18), at("案内人です。", 80, 98, 140, 24)}
        << "案内人です。";
    QTest::newRow("a piece without furigana before one with them")
        << QList{at("ええ！", 28, 19, 82, 23), at("喜んで。", 128, 8, 100, 37)} << "ええ! 喜んで。";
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
    QTest::newRow("a full stop that looks like a Latin one")
        << QList{column("本当に、行くのか .", 100, 200), column("Lv.", 70, 60)}
        << "本当に、行くのか。/Lv.";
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

QTEST_MAIN(TestGameText)
#include "test_game_text.moc"
