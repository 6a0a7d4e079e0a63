#include "domain/game_ocr/line_follower.h"
#include "game/text_box.h"
#include "host/screen/ocr_result.h"
#include "result_of.h"
#include <QtTest>

using namespace std::chrono_literals;

class TestLineFollower : public QObject {
    Q_OBJECT
private slots:
    void findsLines_data();
    void findsLines();
    void keepsLineInResizedWindow();
    void keepsLineAboveTurningIcon();
    void keepsSubtitleAboveMovingPicture();
    void seesOtherLetterAboveMovingPicture_data();
    void seesOtherLetterAboveMovingPicture();
    void keepsNothingHalfReadOfFadingLine();
    void seesNextSpeaker();
    void keepsBeginOfEcho();
    void seesEchoAppear();
    void keepsLineBeforeOneThatBeginsAlike();
    void knowsLineBelowMenu();
    void knowsShortLineBelowMenu_data();
    void knowsShortLineBelowMenu();
    void knowsChoicesAboveLongLine();
    void knowsNoticeAboveLine_data();
    void knowsNoticeAboveLine();
    void keepsLinesOfEachLayout_data();
    void keepsLinesOfEachLayout();
    void leavesOutButtons();
    void followsAlignedRows_data();
    void followsAlignedRows();
    void keepsBeginOfTitles();
    void keepsPageThatIsReadInPieces();
    void waitsForPageThatGlides();
    void keepsRisingText_data();
    void keepsRisingText();
    void showsOnlyNewSentence();
    void followsGame_data();
    void followsGame();
};

/// Follows the lines of a game, like the application does.
class Player {
public:
    /// What the game shows for the usual time between two captures: a text, with " = " before what
    /// is recognized if that differs, and "? " before an unreliable result.
    void show(QString frame) {
        const bool isSure = !frame.startsWith("? ");
        if (!isSure) frame.remove(0, 2);
        const QString said = frame.section(" = ", 0, 0), read = frame.section(" = ", -1);
        show(textBox(said, size), [&](const QImage &picture) {
            return SeenText{
                .rows = rowsIn(said, lettersOfBox(read)), .isSure = isSure, .picture = picture};
        });
    }
    void show(const QImage &picture, const std::function<SeenText(const QImage &)> &read) {
        if (picture != before_) lines.isReplacedIn(picture, now_);
        add(picture == before_ ? lines.wait(now_) : lines.see(read(picture), now_));
        before_ = picture;
        if (lines.isUnconfirmed()) add(lines.wait(now_ += 100ms));
        now_ += 750ms;
    }

    LineFollower lines;
    QStringList history;
    QSize size{1040, 320};

private:
    void add(LineFollower::News news) {
        if (news == LineFollower::News::SameLine) history.last() = lines.line();
        if (news == LineFollower::News::AnotherLine) history += lines.line();
    }
    LineFollower::Time now_{1h};
    QImage before_;
};

void TestLineFollower::findsLines_data() {
    QTest::addColumn<QStringList>("frames");
    QTest::addColumn<QStringList>("lines");
    const QString line = "約束の時間まで、あと少し。", misread = "約束の時問まで、あと小し。";
    QTest::newRow("other lines") << QStringList{line, "はい。", "いいえ。", line}
                                 << QStringList{line, "はい。", "いいえ。", line};
    QTest::newRow("letter by letter")
        << QStringList{"約束の", "約束の時間まで、あ", line.chopped(1), line, line}
        << QStringList{line};
    QTest::newRow("answers in the same words")
        << QStringList{"待った？", "待った。", "行く。", "行くよ。", "わかった。", "わ",
               "わかった？"}
        << QStringList{"待った？", "待った。", "行く。", "行くよ。", "わかった。", "わかった？"};
    QTest::newRow("signs only") << QStringList{"誰？", "？", "！？", "誰？"}
                                << QStringList{"誰？", "？", "！？", "誰？"};
    QTest::newRow("one kanji differs") << QStringList{"薬草を手に入れた。", "毒草を手に入れた。"}
                                       << QStringList{"薬草を手に入れた。", "毒草を手に入れた。"};
    QTest::newRow("read in several ways")
        << QStringList{line, line + "~ = " + misread, line, line + "~ = " + misread, line}
        << QStringList{line};
    QTest::newRow("misread at first, beside a sign that blinks")
        << QStringList{"? " + line + " = " + misread, line + '~', line, line + '~', line}
        << QStringList{line};
    QTest::newRow("a short line that is misread")
        << QStringList{"錨を上げろ。", "錨を上げろ。~ = 鉛を上げろ。", "錨を上げろ。",
               "錨を上げろ。~ = 鉛を上げろ。"}
        << QStringList{"錨を上げろ。"};
    QTest::newRow("a sign behind the text that blinks")
        << QStringList{"行く？▼ = 行く？マ", "行く？", "行く？▼ = 行く？マ", "行く？",
               "行くよ。▼ = 行くよ。マ", "行くよ。"}
        << QStringList{"行く？", "行くよ。"};
    QTest::newRow("a wide sign behind a short line that turns")
        << QStringList{"え？▼▼ = え？", "え？▲▲ = え？", "え？▼▼ = え？", "うん。"}
        << QStringList{"え？", "うん。"};
    QTest::newRow("the last letter comes alone, beside a sign that blinks")
        << QStringList{"スライムのこうげ", "スライムのこうげき~", "スライムのこうげき",
               "８のダメー", "８のダメージ~"}
        << QStringList{"スライムのこうげき", "８のダメージ"};
    QTest::newRow("the same words and one more, within quotation marks")
        << QStringList{"「行こう」", "「行こう」", "「行こうか」", "「待って」", "「待ってるよ」"}
        << QStringList{"「行こう」", "「行こうか」", "「待って」", "「待ってるよ」"};
    QTest::newRow("an echo in an empty box")
        << QStringList{"何？", "何？", "", "何？今なんて言った？", "別に。", "別に。", "",
               "別に。じゃないだろ。"}
        << QStringList{"何？", "何？今なんて言った？", "別に。", "別に。じゃないだろ。"};
    QTest::newRow("a quotation mark that comes late")
        << QStringList{"「行こう。", "「行こう。", "「行こう。」", "「待って。」"}
        << QStringList{"「行こう。」", "「待って。」"};
    QTest::newRow("lines that begin alike")
        << QStringList{"おはよう", "眠い？", "別に", "静かに", "静かに", "静かにしなさい。",
               "静かに！"}
        << QStringList{"おはよう", "眠い？", "別に", "静かに", "静かにしなさい。", "静かに！"};
    QTest::newRow("a pause in the line")
        << QStringList{"冗談。", "冗談。", "冗談。地図を見ただけ。"}
        << QStringList{"冗談。", "地図を見ただけ。"};
    QTest::newRow("the text box is hidden")
        << QStringList{line, "", line, "", "はい。"} << QStringList{line, line, "はい。"};

    const QString village = "この村に来たのは、十年ぶりだ。", station = "駅には誰もいない。",
                  mina = "「おかえり、健太」";
    const auto page = [](const QStringList &sentences) { return sentences.join('\n'); };
    QTest::newRow("a page that fills")
        << QStringList{village, village, page({village, "駅に"}), page({village, station}),
               page({village, station, "「お"}), page({village, station, mina}), village}
        << QStringList{village, station, mina, village};
    QTest::newRow("a sentence of one letter")
        << QStringList{station, station, page({station, "「嘘」"}), page({station, "「嘘」"}),
               page({station, "「嘘」", "「嘘じゃない」"})}
        << QStringList{station, "「嘘」", "「嘘じゃない」"};
    QTest::newRow("in the same row")
        << QStringList{station, station, station + "……", station + mina}
        << QStringList{station, mina};
    QTest::newRow("a page that is read otherwise each time")
        << QStringList{village, village,
               page({village, station}) + " = この材に来たのは、十年ぶりだ。\n駅には誰もいない。",
               page({village, station}),
               page({village, station, mina}) + " = " + page({village, "駅には誰もいないo", mina})}
        << QStringList{village, station, mina};
    QTest::newRow("said with a pause, and later at once")
        << QStringList{"冗談。", "冗談。", "冗談。地図を見た。", "そう？", "うん。", "行くよ。",
               "待って。", "はい。", "冗談。地図を見た。"}
        << QStringList{"冗談。", "地図を見た。", "そう？", "うん。", "行くよ。", "待って。",
               "はい。", "冗談。地図を見た。"};
    QTest::newRow("a page below a menu")
        << QStringList{village, village, page({village, station}), page({village, station}),
               page({"セーブする", "ロードする"}), "ロードしますか？", page({village, station}),
               page({village, station, mina})}
        << QStringList{
               village, station, "セーブする\nロードする", "ロードしますか？", station, mina};
    QTest::newRow("a full stop that comes late")
        << QStringList{village, village, page({village, station.chopped(1)}),
               page({village, station.chopped(1)}), page({village, station}),
               page({village, station, mina})}
        << QStringList{village, station, mina};
    QTest::newRow("a page that scrolls")
        << QStringList{village, village, page({village, station}), page({village, station}),
               page({station, "「"}), page({station, mina}), page({station, mina}),
               page({mina, village})}
        << QStringList{village, station, mina, village};
    QTest::newRow("a page that scrolls, whose first sentences came at once")
        << QStringList{page({village, station}), page({village, station}), page({station, mina}),
               page({station, mina}), page({mina, village})}
        << QStringList{page({village, station}), mina, village};
    QTest::newRow("a page whose first sentence goes before it scrolls")
        << QStringList{village, village, page({village, station}), page({village, station}),
               '\n' + station, page({station, mina}), page({station, mina})}
        << QStringList{village, station, mina};
    QTest::newRow("a page that scrolls below an empty row")
        << QStringList{"\n" + village, "\n" + village, '\n' + page({village, station}),
               '\n' + page({village, station}), '\n' + page({village, station, mina}),
               '\n' + page({village, station, mina}), '\n' + page({station, mina, "誰？"}),
               '\n' + page({mina, "誰？", "僕だ。"})}
        << QStringList{village, station, mina, "誰？", "僕だ。"};
    const auto aboveButtons = [&](const QString &text) {
        return page({text, "", "セーブ　ロード"});
    };
    QTest::newRow("above buttons")
        << QStringList{aboveButtons("約束の時間"), aboveButtons(line), aboveButtons("はい。"),
               aboveButtons(""), aboveButtons("うん、いいよ。")}
        << QStringList{line, "はい。", "うん、いいよ。"};
    const QString speech = "ミナ「雨が降りそう。", more = "\n　　　傘を",
                  rest = more + "持って。」";
    const QString elder = "わしは　もう　としだ。\nあとは　たのむ。",
                  misreadElder = " = わしは　もっ　としだ。\nあとは　たのむ。";
    QTest::newRow("words with blanks above others, beside a sign that blinks")
        << QStringList{elder, "? " + elder + '~' + misreadElder, "? " + elder + '^' + misreadElder}
        << QStringList{elder};
    QTest::newRow("speech whose next row is indented")
        << QStringList{speech.chopped(3), speech + more, speech + rest, "「うん。」"}
        << QStringList{speech + "\n傘を持って。」", "「うん。」"};
    QTest::newRow("answers below speech")
        << QStringList{"ミナ「行く？」", "ミナ「行く？」\n　　　行く\n　　　待つ", "「うん。」"}
        << QStringList{"ミナ「行く？」", "行く\n待つ", "「うん。」"};
    QTest::newRow("answers above their question")
        << QStringList{"\n\nどうする？", "戦う\n逃げる\nどうする？", line}
        << QStringList{"どうする？", "戦う\n逃げる", line};
    QTest::newRow("a pause in the middle of a sentence, at the end of a row")
        << QStringList{"遠い昔、この国には", "遠い昔、この国には", "遠い昔、この国には\n竜がいた。"}
        << QStringList{"遠い昔、この国には\n竜がいた。"};
    QTest::newRow("a pause in the middle of a line")
        << QStringList{"カズキ：それは……", "カズキ：それは……", "カズキ：それは……言えない。"}
        << QStringList{"カズキ：それは……言えない。"};
    QTest::newRow("pauses where no line can end")
        << QStringList{"そして、", "そして、", "そして、", "そして、晴れた。", "「いや。",
               "「いや。", "「いや。", "「いや。怒って", "「いや。怒ってない」", "俺は", "俺は",
               "俺は", "俺は傘を閉じた。"}
        << QStringList{"そして、晴れた。", "「いや。怒ってない」", "俺は傘を閉じた。"};
}

void TestLineFollower::findsLines() {
    QFETCH(const QStringList, frames);
    QFETCH(const QStringList, lines);
    Player player;
    for (const QString &frame : frames) player.show(frame);
    QCOMPARE(player.history.join('/'), lines.join('/'));
}

void TestLineFollower::keepsLineInResizedWindow() {
    Player player;
    player.show("約束の時間まで、あと少し。");
    player.size = {1200, 360};
    player.show("約束の時間まで、あと少し。 = 約束の時問まで、あと少し。");
    player.show("約束の時間まで、あと少し。~");
    player.show("はい。");
    QCOMPARE(player.history.join('/'), "約束の時間まで、あと少し。/はい。");
}

void TestLineFollower::keepsLineAboveTurningIcon() {
    Player player;
    const QString line = "薬草を手に入れた。";
    for (const int angle : {0, 12, 24, 36}) {
        QImage picture = textBox(line);
        QPainter painter(&picture);
        painter.setCompositionMode(QPainter::CompositionMode_Lighten);  // behind the letters
        painter.translate(120, 42);
        painter.rotate(angle);
        for (int spoke = 0; spoke < 8; ++spoke, painter.rotate(45))
            painter.fillRect(-5, -60, 12, 60, "#807050");
        const QString read = angle % 24 ? line : "薬章を于に入れた。";
        player.show(picture, [&](const QImage &shown) {
            return SeenText{.rows = rowsIn(line, read), .picture = shown};
        });
    }
    player.show("毒草を手に入れた。");
    QCOMPARE(player.history.size(), 2);
}

/// A subtitle in front of stripes, which move each time.
class Film : public Player {
public:
    void show(const QString &line, const QString &read) {
        QImage picture = textBox(line);
        QPainter painter(&picture);
        painter.setCompositionMode(QPainter::CompositionMode_Lighten);  // behind the letters
        place_ += 17;
        for (int x = -place_ % 90; x < picture.width(); x += 90)
            painter.fillRect(x, 0, 45, picture.height(), "#b0a090");
        Player::show(picture, [&](const QImage &shown) {
            return SeenText{.rows = rowsIn(line, read), .picture = shown};
        });
    }

private:
    int place_ = 0;
};

/// Other letters are misread each time.
void TestLineFollower::keepsSubtitleAboveMovingPicture() {
    Film film;
    const auto show = [&](const QString &line, const QString &read) { film.show(line, read); };
    const QString first = "駅まで迎えに行くから待っていて", next = "雨が降る前に帰ってきなさい";
    for (const char *read : {"駅まで迎えに行くから待っていて", "駅まて迎えに行くから待っていて",
             "駅まで迎えに行くから侍っていて", "駅まで迎えに行<から待っていて",
             "駅まで迎えに行くから待っていて"})
        show(first, read);
    for (const char *read : {"雨が降る前に帰ってきなさい", "雨が降る前に帰ってきなさい",
             "雨か降る前に帰ってきなさい", "雨が降る前に帰ってきなさい"})
        show(next, read);
    const QString shorter = "三回も起こした。", last = "早く起きて。";
    for (const char *read : {"三回も起こした。", "三回も起こした。", "三日も起こした。",
             "三回も起こした。", "三回も起こレた。", "三回も起こした。"})
        show(shorter, read);
    for (int i = 0; i < 2; ++i) show(last, last);
    QCOMPARE(film.history.join('/'), QStringList({first, next, shorter, last}).join('/'));
}

void TestLineFollower::seesOtherLetterAboveMovingPicture_data() {
    QTest::addColumn<QString>("line");
    QTest::addColumn<QString>("misread");
    QTest::addColumn<QString>("next");
    QTest::newRow("a kanji") << "薬草を手に入れた。" << "薬章を手に入れた。"
                             << "毒草を手に入れた。";
    QTest::newRow("a digit") << "３階の部屋で待っている。" << "３階の部星で待っている。"
                             << "２階の部屋で待っている。";
    QTest::newRow("a kana in the middle")
        << "明日は彼と会うつもりだ。" << "明日は彼と会うつもりた。" << "明日も彼と会うつもりだ。";
}

void TestLineFollower::seesOtherLetterAboveMovingPicture() {
    QFETCH(const QString, line);
    QFETCH(const QString, misread);
    QFETCH(const QString, next);
    Film film;
    for (const QString &read : {line, line, misread, misread, line}) film.show(line, read);
    for (int i = 0; i < 3; ++i) film.show(next, next);
    QCOMPARE(film.history.join('/'), line + '/' + next);
}

/// Its letters are misread while the moving picture still shines through them.
void TestLineFollower::keepsNothingHalfReadOfFadingLine() {
    Player player;
    int place = 0;
    const auto show = [&](const QString &line, const QString &read, double opacity = 1) {
        QImage picture = textBox("", player.size);
        QPainter painter(&picture);
        place += 17;
        for (int x = -place % 90; x < picture.width(); x += 90)
            painter.fillRect(x, 0, 45, picture.height(), "#b0a090");
        painter.setOpacity(opacity);
        painter.drawImage(0, 0, textBox(line, player.size));
        player.show(picture, [&](const QImage &shown) {
            return SeenText{.rows = rowsIn(line, read), .picture = shown};
        });
    };
    const QString first = "去年、亡くなったよ。", next = "……ねえ、足跡がないよ。";
    show(first, "ーくなったよ。", 0.4);
    for (int i = 0; i < 2; ++i) show(first, first);
    show(next, "応え、足跡がないよ。", 0.4);
    for (int i = 0; i < 2; ++i) show(next, next);
    QCOMPARE(player.history.join('/'), first + '/' + next);
}

void TestLineFollower::seesNextSpeaker() {
    Player player;
    player.size = {260, 80};
    player.show("兵士Ａ");
    QVERIFY(!player.lines.isReplacedIn(textBox("兵士Ａ", player.size)));
    QVERIFY(player.lines.isReplacedIn(textBox("兵士Ｂ", player.size)));
    player.show("行く？▼ = 行く？マ");
    QVERIFY(!player.lines.isReplacedIn(textBox("行く？▲", player.size)));
}

/// The next speaker may repeat the line before. On a page, it still stands above the next one.
void TestLineFollower::keepsBeginOfEcho() {
    Player player;
    const QString what = "何？", echo = what + "今なんて言った？", page = echo + "\n別に。";
    for (const QString &frame : {what, what, echo, echo}) player.show(frame);
    QVERIFY(player.lines.startAnotherLine());
    QCOMPARE(player.lines.line(), echo);
    for (const QString &frame : {page, page, page + "\n「何？」"}) player.show(frame);
    QVERIFY(!player.lines.startAnotherLine());
    QCOMPARE(player.lines.line(), "「何？」");
}

/// A part of the letters was gone for a moment.
void TestLineFollower::seesEchoAppear() {
    Player player;
    for (int i = 0; i < 3; ++i) player.show("何？");
    QVERIFY(!player.lines.isReplacedIn(textBox("何", player.size)));
    player.show("何？今なんて言った？");
    QCOMPARE(player.history.join('/'), "何？/何？今なんて言った？");
}

/// Only its first letter was seen, which isn't the end of the one before.
void TestLineFollower::keepsLineBeforeOneThatBeginsAlike() {
    LineFollower lines;
    LineFollower::Time now{1h};
    const auto see = [&](const QString &text) {
        return lines.see({.rows = rowsIn(text, text), .picture = textBox(text)}, now += 300ms);
    };
    see("甘い");
    QCOMPARE(lines.wait(now += 100ms), LineFollower::News::AnotherLine);
    see("甘");
    QCOMPARE(lines.leave(), LineFollower::News::None);
    QCOMPARE(lines.line(), "甘い");
    QCOMPARE(see("甘酒を飲む"), LineFollower::News::AnotherLine);
}

/// Unlike one that is said again.
void TestLineFollower::knowsLineBelowMenu() {
    Player player;
    for (const char *frame : {"うん。", "そう？", "うん。"}) player.show(frame);
    QVERIFY(!player.lines.isUncovered());
    for (const char *frame : {"#再開\nセーブ", "# 空き", "#上書きしますか？", "うん。"})
        player.show(frame);
    QVERIFY(player.lines.isUncovered());
    player.show("うん。待って。");
    QCOMPARE(player.lines.line(), "うん。待って。");
    const QImage line = textBox("うん。待って。", player.size);
    QImage menu = line;
    QPainter(&menu).drawImage(200, 30, textBox("#再開\nセーブ", {600, 200}), 200, 0);
    player.show(menu, [](const QImage &picture) {
        QList<SeenRow> menu = rowsIn("#再開\nセーブ", "再開\nセーブ");
        for (SeenRow &row : menu) row.box.translate(0, 30);
        return SeenText{.rows = rowsIn("うん。", "うん。待って。") + menu, .picture = picture};
    });
    QCOMPARE(player.lines.line(), "再開\nセーブ");
    player.show("うん。待って。");
    QVERIFY(player.lines.isUncovered());
}

void TestLineFollower::knowsShortLineBelowMenu_data() {
    QTest::addColumn<QStringList>("frames");
    QTest::newRow("first line") << QStringList{"うん。", "#再開\nセーブ", "うん。"};
    QTest::newRow("after a choice")
        << QStringList{"どうする？", "#戦う\n逃げる", "逃げよう！", "#再開\nセーブ", "逃げよう！"};
    QTest::newRow("without a full stop, below a question")
        << QStringList{"おはよう", "眠い？", "別に", "うん", "#上書きしますか？", "うん"};
}

void TestLineFollower::knowsShortLineBelowMenu() {
    QFETCH(const QStringList, frames);
    Player player;
    for (const QString &frame : frames) {
        QVERIFY(!player.lines.isUncovered());
        player.show(frame);
    }
    QVERIFY(player.lines.isUncovered());
}

/// The last one stands in the same row as the beginning of the line.
void TestLineFollower::knowsChoicesAboveLongLine() {
    Player player;
    const QString line = "\n約束の時間まで、あと五分しかない。";
    player.show(line);
    QImage picture = textBox(line, player.size);
    QPainter(&picture).drawImage(396, 20, textBox("#はい\nいいえ", player.size), 396, 20, 200, 80);
    player.show(picture, [](const QImage &shown) {
        return SeenText{
            .rows = {{.text = "はい", .box = QRectF(400, 28, 56, 27)},
                {.text = "約束の時間まで、あと五分いいえ", .box = QRectF(32, 60, 452, 27)}},
            .picture = shown};
    });
    QCOMPARE(player.lines.line(), "はい\nいいえ");
    player.show(line);
    QVERIFY(player.lines.isUncovered());
}

void TestLineFollower::knowsNoticeAboveLine_data() {
    QTest::addColumn<QString>("notice");
    QTest::addColumn<QString>("line");
    QTest::newRow("above it") << "セーブしました" << "\nうん";
    QTest::newRow("beside the speaker") << "閉じる" << "森\n「そうだな。」";
    QTest::newRow("short") << "はい" << "森\n「そうだな。」";
}

/// Of one row, in a window that leaves the line free.
void TestLineFollower::knowsNoticeAboveLine() {
    QFETCH(const QString, notice);
    QFETCH(const QString, line);
    Player player;
    player.show(line);
    QImage picture = textBox(line, player.size);
    QPainter(&picture).drawImage(396, 20, textBox('#' + notice, player.size), 396, 20, 300, 40);
    player.show(picture, [&](const QImage &shown) {
        return SeenText{
            .rows = rowsIn('#' + notice, notice) + rowsIn(line, line), .picture = shown};
    });
    QCOMPARE(player.lines.line(), notice);
    player.show(line);
    QVERIFY(player.lines.isUncovered());
    for (const char *next : {"桜\n「忘れ物は？」", "森\n「ない。」"}) {
        player.show(next);
        QCOMPARE(player.lines.line(), next);
    }
}

void TestLineFollower::keepsLinesOfEachLayout_data() {
    QTest::addColumn<QStringList>("said");
    QTest::addColumn<QPoint>("movedByRow");
    QTest::addColumn<QPoint>("movedBySpeaker");
    const QStringList said{"ねえ", "なに", "うん", "駅前の店で\n四時に", "うん", "また明日"};
    QTest::newRow("centred vertically") << said << QPoint(0, -16) << QPoint();
    QTest::newRow("at the bottom") << said << QPoint(0, -32) << QPoint();
    QTest::newRow("speech bubbles") << said << QPoint() << QPoint(300, 40);
    QTest::newRow("names in the box") << QStringList{"健太\nねえ", "遥香\nなに", "健太\nうん",
                                             "\n風の音だけが\n聞こえる", "健太\nうん"}
                                      << QPoint() << QPoint();
}

/// The same answer to another line isn't the one before, unlike the last one, which is below a
/// menu.
void TestLineFollower::keepsLinesOfEachLayout() {
    QFETCH(const QStringList, said);
    QFETCH(const QPoint, movedByRow);
    QFETCH(const QPoint, movedBySpeaker);
    Player player;
    const auto say = [&](int i) {
        const QPoint moved =
            QPoint(0, 64) + movedByRow * int(said[i].count('\n')) + movedBySpeaker * (i % 2);
        QImage picture = textBox("", player.size);
        QPainter(&picture).drawImage(moved, textBox(said[i], player.size));
        player.show(picture, [&](const QImage &shown) {
            SeenText seen{.rows = rowsIn(said[i], said[i]), .picture = shown};
            for (SeenRow &row : seen.rows) row.box.translate(moved);
            return seen;
        });
    };
    for (int i = 0; i < said.size(); ++i) {
        say(i);
        QVERIFY(!player.lines.isUncovered());
    }
    QCOMPARE(player.history.size(), said.size());
    player.show("#再開\nセーブ");
    say(int(said.size()) - 1);
    QVERIFY(player.lines.isUncovered());
}

/// Also when the line below them is gone.
void TestLineFollower::leavesOutButtons() {
    Player player;
    for (const QString line : {"待って。", "", "どこへ？"})
        player.show(textBox(line, player.size), [&](const QImage &picture) {
            const SeenRow cut{.text = "ンぞや", .box = QRectF(700, -1, 90, 12)},
                buttons{.text = "SAVE LOAD", .box = QRectF(700, 14, 90, 12)};
            return SeenText{.rows = QList{cut, buttons} + rowsIn(line, line), .picture = picture};
        });
    QCOMPARE(player.history.join('/'), "待って。/どこへ？");
}

/// Rows, or columns from the right, that are aligned in the middle of the picture.
static SeenText alignedText(const QString &text, double alignment, bool isColumn) {
    const int letter = 28, longest = 14 * letter;
    const QSize size(1280, 720);
    SeenText seen{.picture = textBox("", size)};
    QPainter painter(&seen.picture);
    for (const QString &row : text.split('\n', Qt::SkipEmptyParts)) {
        const int next = 40 * int(seen.rows.size()), length = letter * int(row.size()),
                  indent = int(alignment * (longest - length));
        const QPoint begin = isColumn ? QPoint(600 - next, 40 + indent)
                                      : QPoint(300 + indent, 60 + next),
                     step = isColumn ? QPoint(0, letter) : QPoint(letter, 0);
        for (int i = 0; i < row.size(); ++i)
            painter.drawImage(begin + i * step, textBox(row[i]), QRect(32, 26, letter, 34));
        const QSize all = isColumn ? QSize(letter, length) : QSize(length, letter);
        // which is a little larger than its letters
        seen.rows +=
            {.text = row, .box = QRectF(begin, all).adjusted(-5, -3, 5, 3), .isColumn = isColumn};
    }
    return seen;
}

void TestLineFollower::followsAlignedRows_data() {
    QTest::addColumn<double>("alignment");
    QTest::addColumn<bool>("isColumn");
    QTest::newRow("centred") << 0.5 << false;
    QTest::newRow("on the right") << 1. << false;
    QTest::newRow("columns") << 0. << true;
}

/// Their letters move with each one that appears.
void TestLineFollower::followsAlignedRows() {
    QFETCH(const double, alignment);
    QFETCH(const bool, isColumn);
    const QStringList lines{
        "世界が闇に包まれた時、\n光の勇者が現れるという。", "昔、この国には\n竜がいた。"};
    for (const int lettersBetweenCaptures : {4, 12}) {
        Player player;
        for (const QString &line : lines) {
            for (int letters = 1; letters < line.size() + lettersBetweenCaptures;
                letters += lettersBetweenCaptures) {
                const SeenText seen = alignedText(line.left(letters), alignment, isColumn);
                player.show(seen.picture, [&](const QImage &) { return seen; });
            }
            for (int i = 0; i < 2; ++i) {
                const SeenText seen = alignedText(line, alignment, isColumn);
                player.show(seen.picture, [&](const QImage &) { return seen; });
            }
        }
        QCOMPARE(player.history.join('/'), lines.join('/'));
    }
}

/// Two short rows differ by little more than a letter, compared with a whole window.
void TestLineFollower::keepsBeginOfTitles() {
    const QStringList titles{
        "第二章\n沈黙の塔", "最終章\n約束の場所", "序章\n旅立ち", "第一章\n風の村"};
    for (const int lettersBetweenCaptures : {2, 3, 4}) {
        Player player;
        const auto show = [&](const QString &text) {
            const SeenText seen = alignedText(text, 0.5, false);
            player.show(seen.picture, [&](const QImage &) { return seen; });
        };
        for (const QString &title : titles) {
            for (int letters = 1; letters < title.size(); letters += lettersBetweenCaptures)
                show(title.left(letters));
            for (int i = 0; i < 4; ++i) show(title);
        }
        QCOMPARE(player.history.join('/'), titles.join('/'));
    }
}

/// Wide blanks may divide a row, and the next time not.
void TestLineFollower::keepsPageThatIsReadInPieces() {
    Player player;
    player.size = {1040, 160};
    const QString village = "ここは　かぜの　むら　です。", danger = "きけんだ。　ひきかえせ。",
                  door = "とびらを　あけた。", page = village + '\n' + danger;
    for (int i = 0; i < 2; ++i) player.show(village);
    player.show(textBox(page, player.size), [&](const QImage &picture) {
        SeenText seen{.rows = rowsIn(page, page), .picture = picture};
        const SeenRow whole = seen.rows.takeLast();
        const double half = whole.box.width() / 2;
        seen.rows += {.text = "きけんだ。", .box = whole.box.adjusted(0, 0, -half, 0)};
        seen.rows += {.text = "ひきかえせ。", .box = whole.box.adjusted(half, 0, 0, 0)};
        return seen;
    });
    player.show(danger + '\n' + door);
    QCOMPARE(player.history.join('/'), village + "/きけんだ。\nひきかえせ。/" + door);
}

/// Between two places, the letters fit to none.
void TestLineFollower::waitsForPageThatGlides() {
    LineFollower lines;
    LineFollower::Time now{1h};
    const auto see = [&](const QString &page, int scrolled = 0) {
        const QImage still = textBox(page, {1040, 320});
        SeenText text{.rows = rowsIn(page, page), .picture = still};
        QPainter painter(&text.picture);
        painter.drawImage(0, -scrolled, still);
        painter.setOpacity(0.5);
        painter.drawImage(0, -scrolled - (scrolled ? 1 : 0), still);
        for (SeenRow &row : text.rows) row.box.translate(0, -scrolled);
        return lines.see(text, now);
    };
    const QString village = "この村に来たのは、十年ぶりだ。", station = "駅には誰もいない。",
                  mina = "「おかえり、健太」", page = village + '\n' + station;
    for (const QString &text : {village, village, page, page}) see(text), now += 800ms;
    QCOMPARE(lines.line(), station);
    for (const int scrolled : {8, 16, 24}) {
        QCOMPARE(see(page + "\n「おか", scrolled), LineFollower::News::None);
        QVERIFY(lines.isUnconfirmed());
        now += 100ms;
    }
    see(station + '\n' + mina);
    QCOMPARE(lines.wait(now + 100ms), LineFollower::News::AnotherLine);
    QCOMPARE(lines.line(), mina);
}

void TestLineFollower::keepsRisingText_data() {
    QTest::addColumn<int>("speed");  // in pixels per capture
    QTest::newRow("slow") << 7;
    QTest::newRow("fast") << 16;
}

/// A prologue may rise without a rest.
void TestLineFollower::keepsRisingText() {
    QFETCH(const int, speed);
    const QStringList lines{"昔、この国には二つの月があった。", "人々は赤い月を恐れていた。",
        "ある夜、その月が消えた。", "そして、海が燃えはじめた。", "王は騎士を北へ送った。",
        "帰ってきたのは一人だけだ。", "彼の名を知る者はいない。", "物語はここから始まる。"};
    const QString text = lines.join('\n');
    const int height = 160, end = 52 + 32 * int(lines.size());
    const QImage whole = textBox(text, {1040, end + height});
    LineFollower follower;
    LineFollower::Time now{1h};
    QString history;
    for (int risen = -height; risen < end; risen += speed, now += 320ms) {
        SeenText seen{.rows = rowsIn(text, text), .picture = textBox("", {1040, height})};
        QPainter(&seen.picture).drawImage(0, -risen, whole);
        for (SeenRow &row : seen.rows) row.box.translate(0, -risen);
        seen.rows.removeIf(
            [&](const SeenRow &row) { return !QRectF(seen.picture.rect()).contains(row.box); });
        const LineFollower::News news = follower.see(seen, now);
        if (news == LineFollower::News::SameLine) history = history.section('/', 0, -2) + '/';
        if (news == LineFollower::News::AnotherLine) history += '/';
        if (news >= LineFollower::News::SameLine) history += follower.line();
    }
    for (const QString &line : lines) QVERIFY2(history.contains(line), qPrintable(history));
}

/// What is sent to a language model.
void TestLineFollower::showsOnlyNewSentence() {
    Player player;
    const QString station = "駅には誰もいない。", mina = "「おかえり、健太」";
    for (const QString &frame : {station, station, station + mina}) player.show(frame);
    const QImage whole = textBox(station + mina, player.size), part = player.lines.partOf(whole);
    const int above = whole.height() - part.height(), letter = 28,
              middle = 32 + int(station.size()) * letter;
    QVERIFY(above > 0);
    QCOMPARE(part.copy(0, 0, middle - letter, 40), textBox("").copy(0, 0, middle - letter, 40));
    const QRect mine(middle + letter, 0, part.width() - middle - letter, part.height());
    QCOMPARE(part.copy(mine), whole.copy(mine.translated(0, above)));
}

void TestLineFollower::followsGame_data() {
    QTest::addColumn<bool>("isPage");
    QTest::newRow("line by line") << false;
    QTest::newRow("on a page") << true;
}

/// With the real text recognition. The letters appear one after another, and a sign blinks.
void TestLineFollower::followsGame() {
    QFETCH(bool, isPage);
    const QStringList lines{"約束の時間まで、あと五分。", "待った？", "待った。",
        "急に雨が降り出したので、喫茶店で雨宿りをすることにした。", "わかった。", "わかった？"};
    HostChannels channels;
    OcrService reader(channels);
    QHash<QByteArray, SeenText> known;  // the sign alternates between two pictures
    const auto read = [&](const QImage &picture) {
        SeenText &text = known[QByteArray(
            reinterpret_cast<const char *>(picture.constBits()), picture.sizeInBytes())];
        if (text.picture.isNull()) text = resultOf(readGame(reader, picture)).seen();
        return text;
    };
    Player player;
    QString page;
    for (const QString &line : lines) {
        const qsizetype lettersBetweenCaptures = 9;
        for (qsizetype letters = 5; letters < line.size(); letters += lettersBetweenCaptures)
            player.show(textBox(page + line.left(letters), player.size), read);
        for (const char *sign : {"", "~", "", "~"})
            player.show(textBox(page + line + sign, player.size), read);
        if (isPage) page += line + '\n';
    }
    QStringList history;
    for (const QString &line : player.history) history += QString(line).replace('?', u'？');
    QCOMPARE(history.join('/'), lines.join('/'));
}

QTEST_MAIN(TestLineFollower)
#include "test_line_follower.moc"
