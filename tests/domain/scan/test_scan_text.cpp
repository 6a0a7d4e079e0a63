/*
 * Exercises the clean-up of scanned, copied or shared text: cutting it into chunks, normalizing
 * it, joining wrapped rows and separated columns, and blanking out what belongs to a chat or list
 * rather than to its sentences. The tests hand plain strings to these functions and share no
 * state. Many rows expect the text back as it was, because songs, menus, timetables and word lists
 * look much like wrapped sentences or chats. A change to a rule has to satisfy both kinds of rows.
 */
#include "domain/scan/annotations.h"
#include "domain/scan/chats.h"
#include "domain/scan/copied_columns.h"
#include "domain/scan/term_filter.h"
#include "domain/scan/segmentation_chunks.h"
#include "domain/scan/shared_text.h"
#include "domain/scan/wrapped_rows.h"
#include <QtTest>

class TestScanText : public QObject {
    Q_OBJECT
private slots:
    void splitsTextIntoChunks_data();
    void splitsTextIntoChunks();
    void keepsSurrogatePairs();
    void separatesNumbersOfItems();
    void joinsLettersSetApart_data();
    void joinsLettersSetApart();
    void joinsWrappedRows_data();
    void joinsWrappedRows();
    void joinsNarrowColumns();
    void joinsRowsOfMessages();
    void joinsCopiedColumns_data();
    void joinsCopiedColumns();
    void findsHeaderOfList_data();
    void findsHeaderOfList();
    void leavesOutSendersOfChat();
    void leavesOutNumbersOfSentences();
    void leavesOutSpeakers_data();
    void leavesOutSpeakers();
    void looksUpOnlyWords();
    void distinguishesWordsFromSentences_data();
    void distinguishesWordsFromSentences();
};

void TestScanText::splitsTextIntoChunks_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<QStringList>("chunks");
    const auto line = [](int size, QChar letter) { return QString(size, letter); };
    // Line ends are unified and empty lines dropped, but a line of blanks, as in the next row,
    // counts as text.
    QTest::newRow("empty lines") << "猫\r\n\r\n犬" << QStringList{"猫\n犬"};
    QTest::newRow("old line ends, blanks stay") << "猫\r  \r犬 " << QStringList{"猫\n  \n犬 "};
    QTest::newRow("nothing") << "\n\n" << QStringList();
    // A chunk holds up to 200 characters including line breaks: 100 + 1 + 99 fits. One more letter
    // in the next row makes 201, so the text is cut at the line break, which is lost.
    QTest::newRow("just fits") << line(100, 'a') + '\n' + line(99, 'b')
                               << QStringList{line(100, 'a') + '\n' + line(99, 'b')};
    QTest::newRow("just too long")
        << line(100, 'a') + '\n' + line(100, 'b') << QStringList{line(100, 'a'), line(100, 'b')};
    // The long line is cut into 200, 200 and 50, and only its rest is joined with the next line.
    // The x before it stays alone instead of being filled up.
    QTest::newRow("long line between short ones") << "x\n" + line(450, 'a') +
            "\ny" << QStringList{"x", line(200, 'a'), line(200, 'a'), line(50, 'a') + "\ny"};
    // Two clauses of 99 make 198, and 消防署 would bring them to 201. The cut goes back to the comma,
    // since cutting at 200 would split the word.
    const QString clause = line(98, u'雨') + "、";
    QTest::newRow("between clauses")
        << clause + clause + "消防署" << QStringList{clause + clause, "消防署"};
    // 98 + 1 + 99 + 1 make 199, so the cut falls after the blank, which stays with the first
    // chunk. Nothing is trimmed here.
    QTest::newRow("between words") << line(98, 'a') + " " + line(99, 'b') +
            " 消防署" << QStringList{line(98, 'a') + " " + line(99, 'b') + " ", "消防署"};
}

void TestScanText::splitsTextIntoChunks() {
    QFETCH(QString, text);
    QTEST(chunkForSegmentation(text), "chunks");
}

void TestScanText::keepsSurrogatePairs() {
    // The kanji takes two QChars, at 199 and 200. A cut at 200 would leave half a pair in each
    // chunk, so the first one ends a character early.
    const QString text = QString(199, 'a') + "𠮟" + 'b';
    QCOMPARE(chunkForSegmentation(text), QStringList({QString(199, 'a'), "𠮟b"}));
}

void TestScanText::separatesNumbersOfItems() {
    // A circled number gets a blank after it, unless one is there already, so that 5 does not read
    // as a count of 味. The ordinary number in ５本 stays attached. Half-width kana are widened and
    // take in their voicing marks.
    QCOMPARE(normalizedForSegmentation("⑤味が薄い\n① 目が痛い\n５本ﾉﾋﾞｰﾙ"),
        "5 味が薄い\n1 目が痛い\n5本ノビール");
}

void TestScanText::joinsLettersSetApart_data() {
    QTest::addColumn<QString>("text");
    // The name of a row is also its input, which the test reads back with currentDataTag. Two rows
    // with the same text would therefore have the same name.
    const auto row = [](const char *apart, const char *text) {
        QTest::newRow(apart) << QString(text);
    };
    row("日 本 で は 、 2 0 2 4 年 に 新 し い", "日本では、2024年に新しい");
    row("東 京 都 知 事\n日 本 で は テスト で す 。", "東京都知事\n日本ではテストです。");
    // Each line is judged by itself: the heading is closed up, while the blanks between whole
    // words below it remain.
    row("は じ め に\nこの本は 日本語の 本です。", "はじめに\nこの本は 日本語の 本です。");
    // Letters are joined within Japanese only, so the Korean translation keeps its blank.
    row("病 気 병\n学 校 がっこう 학교", "病気 병\n学校 がっこう 학교");
    // A blank goes between kana and digits, but not between Latin letters and digits.
    row("ひゃく100\nHP10", "ひゃく 100\nHP10");
    row("単 語 リ ス ト\n風邪 かぜ 감기", "単語リスト\n風邪 かぜ 감기");
    // Single letters in a row are not enough to join: weekdays, vocabulary tables and sentences
    // spaced by words come back unchanged.
    for (const char *text : {"月 火 水 木 金 土 日", "目 め eye\n手 て hand\n木 き tree",
             "ぼく は いま がっこう に いく", "나 는 너 를 봐"})
        row(text, text);
}

void TestScanText::joinsLettersSetApart() {
    QTEST(normalizedForSegmentation(QTest::currentDataTag()), "text");
}

void TestScanText::joinsWrappedRows_data() {
    QTest::addColumn<QString>("rows");
    QTest::addColumn<QString>("text");
    QTest::newRow("within a word")
        << "私たちは来週、修学旅\n行に行く予定です。" << "私たちは来週、修学旅行に行く予定です。";
    QTest::newRow("a menu") << "はじめから\nつづきから\n設定" << "はじめから\nつづきから\n設定";
    // Only the rows of the paragraph are joined, even where the break falls inside 味噌汁 or 掃除; the
    // heading keeps its line.
    QTest::newRow("below a heading") << "夏の山小屋で働く人\n朝は四時に起きて、日が昇る前に味噌\n汁"
                                        "と焼き魚を10人分用意し、便所を掃\n除する"
                                     << "夏の山小屋で働く人\n朝は四時に起きて、日が昇る前に味噌汁と"
                                        "焼き魚を10人分用意し、便所を掃除する";
    QTest::newRow("a headline") << "世界最高齢の男性が百十二歳の誕\n生日"
                                << "世界最高齢の男性が百十二歳の誕生日";
    // Lines of a song have no full stops and may end in a noun or verb, just like wrapped rows,
    // but must not be joined.
    const char *song =
        "今日も君を思い出す長い夜\n空を見上げて歩く\n静かな坂道と海\n水に濡れた靴のまま走る";
    QTest::newRow("a song") << song << song;
    const char *choices = "急いで城の門まで行く\n先に宿屋で休んでおく";
    QTest::newRow("two choices") << choices << choices;
    const char *more = "宝箱の中をそっと見たい\n目を閉じて祈りを捧げる\n空を見上げて星を数える";
    QTest::newRow("more choices") << more << more;
    const char *places =
        "自分の部屋の机の引き出し\nあの山の上にある古い神社\n校舎の裏で待っている人";
    QTest::newRow("choices that end in nouns") << places << places;
    const char *messages = "昨日は写真をたくさん撮ったので、あとで送りますね\nえ、本当ですか？";
    QTest::newRow("messages") << messages << messages;
    const char *chat = "土曜はアルバイトがあるから、日曜の午後がいいな\nおっけー、駅で集合で";
    QTest::newRow("messages without an interjection") << chat << chat;
    const char *table = "公共(こうきょう) きす\n国民(こくみん)\t국민";
    QTest::newRow("a table") << table << table;
    const char *exam = "1 しんぶん 2 しんもん 3 さんぶん 4 にいぶん\n彼は医者だ。";
    QTest::newRow("choices of an exam") << exam << exam;
    QTest::newRow("within a word, without a full stop")
        << "来週は、みんなで修学旅\n行に行く予定" << "来週は、みんなで修学旅行に行く予定";
    // 登る could end a sentence, yet the row goes on with 予定だ. The full stop in the next row does
    // end one.
    QTest::newRow("after a verb within a sentence")
        << "明日は朝から山に登る\n予定だ。" << "明日は朝から山に登る予定だ。";
    QTest::newRow("after a sentence")
        << "約束の時間まで、あと少し。\n急ごう" << "約束の時間まで、あと少し。\n急ごう";
}

void TestScanText::joinsWrappedRows() {
    QFETCH(QString, rows);
    QTEST(joinWrappedRows(rows), "text");
}

/// In a document, shorter rows are those of a list or a song, unless most are equally long.
void TestScanText::joinsNarrowColumns() {
    // The first four rows have 16 characters each, below the 20 passed as row length, and are
    // joined. The song's rows have 12, 8, 7 and 11 and stay apart.
    const QString
        column =
            "町の公共交通が減り、車がないと暮\nらしていけない。だから私たちは地\n域社会のために、小"
            "さくて新しいバ\nスを走らせる。病院と図書館も回る\n予定だ。",
        song = "今日も君を思い出す長い夜\n空を見上げて歩く\n静かな坂道と海\n水に濡れた靴のまま走る";
    QCOMPARE(joinWrappedRows(column, 20), QString(column).remove('\n'));
    QCOMPARE(joinWrappedRows(song, 20), song);
}

/// A row that ends like a choice in a game goes on.
void TestScanText::joinsRowsOfMessages() {
    // In the chat a time follows each message. In the timetable each time precedes its entry, and
    // the text ends with an entry.
    QVERIFY(isChat("9:41\nひま？\n오후 8:11\nうん\n오후 8:12"));
    QVERIFY(!isChat("7:00\n起きる\n8:00\n食べる\n9:00\n働く"));
    QCOMPARE(joinWrappedRows("行きたいけど貯金が足りない\nかも", 10, false),
        "行きたいけど貯金が足りないかも");
}

void TestScanText::joinsCopiedColumns_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("rows");
    const auto row = [](const char *text, const char *rows) {
        QTest::newRow(text) << QString(text) << QString(rows);
    };
    // The blocks are laid side by side: the first line of one goes with the first of the other,
    // separated by a tab. The next row shows that no empty line is needed where the script
    // changes.
    row("かみ\nはし\nあめ\n\n종이\n다리\n사탕", "かみ\t종이\nはし\t다리\nあめ\t사탕");
    row("to quit\nclean\nyour house\n辞める\nきれい\nお宅",
        "to quit\t辞める\nclean\tきれい\nyour house\tお宅");
    row("単語\n人気\n食べる\n読み\nひとけ\nたべる\n意味\n인기척\n먹다",
        "単語\t読み\t意味\n人気\tひとけ\t인기척\n食べる\tたべる\t먹다");
    // Both blocks are Japanese here, so what pairs them is that the kana can be readings of the
    // words.
    row("食べる\n学校\n猫\nたべる\nがっこう\nねこ", "食べる\tたべる\n学校\tがっこう\n猫\tねこ");
    // These stay as they are: kana that do not read the words above them, lines that already
    // alternate, three words against two, a single pair, and sentences.
    for (const char *text :
        {"猫\n高い\n学校\nいえ\nまち\nみち", "学校\n先生\n学生\nりんご\nみかん\nバナナ",
            "かみ\n종이\nはし\n다리\nあめ\n사탕", "かみ\nはし\nあめ\n종이\n다리", "かみ\n종이",
            "お元気ですか。\nはい。\nでは。\nHow are you?\nI'm fine.\nBye."})
        row(text, text);
}

void TestScanText::joinsCopiedColumns() {
    QFETCH(QString, text);
    QTEST(joinCopiedColumns(text), "rows");
}

void TestScanText::findsHeaderOfList_data() {
    QTest::addColumn<QString>("header");
    QTest::addColumn<bool>("isHeader");
    for (const char *header :
        {"単語|読み|意味", "日本語 韓国語 英語", "\"漢字\",\"Reading\",\"뜻\""})
        QTest::newRow(header) << header << true;
    // A line with a translation, a single column name or a sentence that starts with one is
    // content, not a header.
    for (const char *row :
        {"意味 의미", "日本語 Japanese", "漢字 かんじ 한자", "英語", "意味がない"})
        QTest::newRow(row) << row << false;
}

void TestScanText::findsHeaderOfList() {
    QFETCH(QString, header);
    QFETCH(bool, isHeader);
    // A header is replaced by as many blanks as it has characters, so positions in the text remain
    // valid.
    const QString blank(header.size(), ' ');
    QCOMPARE(withoutAnnotations({header + "\n猫", "犬"}),
        QStringList({(isHeader ? blank : header) + "\n猫", "犬"}));
    // A header with nothing below it is the whole text and is kept.
    QCOMPARE(withoutAnnotations({header}), QStringList(header));
}

void TestScanText::leavesOutSendersOfChat() {
    // さくら is both a sender and the first word of a message: only the sender may go. The timetable
    // has the same three columns but no repeated senders, and stays.
    const QString chat =
                      "2024/05/03(金)\n21:05\t健太\tさくらが咲いた\n21:06\tさくら\t本当？\n"
                      "21:07\t健太\t写真送る\n21:08\tさくら\tうん",
                  timetable = "7:00 朝食 ホテル\n9:00 集合 駅前\n10:15 出発 京都\n12:00 集合 食堂";
    QCOMPARE(withoutAnnotations({chat}).first().simplified(),
        "21:05 さくらが咲いた 21:06 本当？ 21:07 写真送る 21:08 うん");
    // Senders and the date are blanked rather than removed, so the length does not change;
    // simplified() above merely hides the blanks.
    QCOMPARE(withoutAnnotations({chat}).first().size(), chat.size());
    QCOMPARE(withoutAnnotations({timetable}), QStringList(timetable));
}

void TestScanText::leavesOutNumbersOfSentences() {
    // A number before a counter is part of the sentence. In 名前, 台所 and 度々 the same counters merely
    // begin a longer word, so there the number is an item's and is blanked.
    const QStringList counted{"1人で行く", "2人で行く", "1本", "2枚", "5台ある"};
    QCOMPARE(withoutAnnotations({"3名前を書く", "4台所にいる", "毎日です", "5度々来る"}),
        QStringList({" 名前を書く", " 台所にいる", "毎日です", " 度々来る"}));
    QCOMPARE(withoutAnnotations(counted), counted);
}

void TestScanText::leavesOutSpeakers_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("left");
    const auto row = [](const char *name, const char *text, const char *left) {
        QTest::newRow(name) << QString(text) << QString(left);
    };
    row("before a colon", "ゆき: ひま？\nけん：うん\nゆき: 行こう\nけん：いいね",
        ": ひま？ ：うん : 行こう ：いいね");
    row("before a quotation", "ゆき「ひま？」\nけん「うん」\nゆき「行こう」\nけん「いいね」",
        "「ひま？」 「うん」 「行こう」 「いいね」");
    row("in brackets before a time",
        "[ゆき] [오후 8:01] ひま？\n[나] [오후 8:02] 네\n[ゆき] [오후 8:03] 行こう\n[나] [오후 "
        "8:03] うん",
        "[ ] [오후 8:01] ひま？ [ ] [오후 8:02] 네 [ ] [오후 8:03] 行こう [ ] [오후 8:03] うん");
    // Here the whole time is blanked, whereas the bracketed times of the row above remain.
    row("times in Korean", "오후\t2:19\tこんにちは", "こんにちは");
    row("above their messages", "さくら\nやった？\nひなた\nまだ\nさくら\n明日だよ\nひなた\nやばい",
        "やった？ まだ 明日だよ やばい");
    // The name in the title, the day, the read marks and the hint of the input field go; the clock
    // and the times of messages stay.
    row("above a chat", "21:07\n< さくら\n今日\nひま？\n20:11\n既読\nうん\n20:13\nメッセージを入力",
        "21:07 < ひま？ 20:11 うん 20:13");
    row("above messages that were read", "21:07\nはると\nひま？\n20:11\n既読\nうん\n既読\n行こう",
        "21:07 ひま？ 20:11 うん 行こう");
    row("beside the arrow back", "21:07\nく\nはると\n今日\nひま？\n20:11",
        "21:07 く 今日 ひま？ 20:11");
    row("below a clock that is cut off", "はると\n今日\nひま？\n20:11", "今日 ひま？ 20:11");
    row("between the battery and a day", "21:07\n87%\nさくら\t오늘\nひま？\n오후 8:11\nうん",
        "21:07 87% 오늘 ひま？ うん");
    row("above messages with times",
        "21:07\n87%\nMei\nめい\nひま？\n20:11\nうん\n20:12\nめい\n行こう\n20:13",
        "21:07 87% Mei ひま？ 20:11 うん 20:12 行こう 20:13");
    // The title with the number of members, the day and the names go, even あおい, who writes only
    // once.
    row("in a group",
        "9:41\nバイト (5)\nToday\nけんじ\nひま？\n8:11 PM\nあおい\nまだ\n8:12 "
        "PM\nけんじ\n了解\n8:13 PM",
        "9:41 ひま？ 8:11 PM まだ 8:12 PM 了解 8:13 PM");
    row("before a time",
        "ひかり — Today at 8:11 PM\nひま？\nTom — Today at 8:12 PM\nうん\n"
        "ひかり — Today at 8:13 PM\n行こう\nTom — Today at 8:14 PM\nはい",
        "— Today at 8:11 PM ひま？ — Today at 8:12 PM うん — Today at 8:13 PM 行こう "
        "— Today at 8:14 PM はい");
    // Separate days are blanked, but 金曜日 is itself a message, followed by its time, and 今日だよ only
    // begins with a day.
    row("with the days of its messages",
        "昨日\nいつ？\n20:11\n既読\n金曜日\n20:12\n12月28日(月)\n今日だよ\n9:10",
        "いつ？ 20:11 金曜日 20:12 今日だよ 9:10");
    // A day alone does not make a chat, so the line before it is not taken for a name.
    row("days of a diary", "りんご\n今日\nひま？", "りんご 今日 ひま？");
    row("no name above messages", "21:07\nひま？\n20:11\n既読\nうん\n既読\n行こう",
        "21:07 ひま？ 20:11 うん 行こう");
    row("a timetable", "7:00\n起きる\n顔を洗う\n8:00\n食べる", "7:00 起きる 顔を洗う 8:00 食べる");
    // べんきょう comes twice below a time, as a sender might, but nothing may be left out.
    const char *day = "9:00\nべんきょう\n教室\n12:00\nごはん\n食堂\n13:00\nべんきょう\n教室";
    row("a day with times", day, QString(day).replace('\n', ' ').toUtf8());
    row("once each in a group",
        "9:41\n旅行 (4)\nToday\nみなと\nひま？\n8:11 PM\nわたる\nまだ\n8:12 PM\nMessage",
        "9:41 ひま？ 8:11 PM まだ 8:12 PM Message");
    row("appointments", "会議\t회의\n10:00\n面接\t면접\n13:30\n出張\t출장\n15:00",
        "会議 회의 10:00 面接 면접 13:30 出張 출장 15:00");
    row("a poster", "花火大会\n8月5日(土)\n19:30\n川の公園", "花火大会 8月5日(土) 19:30 川の公園");
    row("a list of words", "りんご: 사과\nみかん: 귤\nぶどう: 포도",
        "りんご: 사과 みかん: 귤 ぶどう: 포도");
    // 客 and 店員 take turns like names before a colon, but are words worth learning and stay.
    row("people of a textbook",
        "客: これをください。\n店員: はい。\n客: いくらですか。\n店員: 百円です。",
        "客: これをください。 店員: はい。 客: いくらですか。 店員: 百円です。");
    row("above their lines, which are translated",
        "たけし:\nすみません。\t실례합니다.\nまこと:\nはい。\t네.\nたけし:\nえきは？\t역은요?",
        ": すみません。 실례합니다. : はい。 네. : えきは？ 역은요?");
    row("above their lines, without a colon",
        "ひろし\nいくらですか。\nHow much?\nけん\n百円です。\n100 yen.\nひろし\nはい。\nOK.",
        "いくらですか。 How much? 百円です。 100 yen. はい。 OK.");
    row("once each", "さくら: なんじですか。\nあい: くじです。", ": なんじですか。 : くじです。");
    // The name is blanked inside the speaker's own line too, leaving です.
    row("introducing themselves", "ゆり: はじめまして。ゆりです。\nけん: けんです。",
        ": はじめまして。 です。 : です。");
    // 林 goes as a speaker but stays in 林さん when somebody else says it; 母 stays in both places.
    row("called by a name that is a word",
        "林: 何時？\n母: 七時。\n林: はい。\n母: 林さん、朝食は？",
        ": 何時？ 母: 七時。 : はい。 母: 林さん、朝食は？");
    row("examples with questions", "いつ: いつ 行きますか。\nどこ: どこですか。 Where is it?",
        "いつ: いつ 行きますか。 どこ: どこですか。 Where is it?");
    // あう comes back above an example like a speaker's name, but it is a headword.
    row("examples of a word with two meanings",
        "あう\n友達に会う。\nいく\n駅に行く。\nあう\n服が合う。",
        "あう 友達に会う。 いく 駅に行く。 あう 服が合う。");
    // Repeated words alone are no sign of speakers, whether they return in the same order or
    // several times in a row.
    for (const char *list :
        {"かばん くつ ぼうし かばん くつ ぼうし", "たべる のむ ねる たべる のむ ねる おきる",
            "きらきら ひかる きらきら ひかる おそらの", "くつ くつ くつ かばん かばん かばん",
            "鞄 ボタン テニス プール かばん ボタン テニス プール"})
        row(list, QString(list).replace(' ', '\n').toUtf8(), list);
    row("words that sound alike", "はし：橋\nはし：箸", "はし：橋 はし：箸");
    row("a cheer", "がんばれ\nがんばれ\nがんばれ\n日本", "がんばれ がんばれ がんばれ 日本");
    row("a song", "ありがとう\n君がいたから\n今日も歩ける\n空の下\nありがとう\n遠い町でも",
        "ありがとう 君がいたから 今日も歩ける 空の下 ありがとう 遠い町でも");
}

void TestScanText::leavesOutSpeakers() {
    QFETCH(const QString, text);
    QTEST(withoutAnnotations({text}).first().simplified(), "left");
    // The same text is passed line by line, as a picture gives it, and must give the same result
    // as in one piece. Rules that look at neighbouring lines therefore have to work across
    // strings.
    QTEST(withoutAnnotations(text.split('\n')).join(' ').simplified(), "left");  // of a picture
}

void TestScanText::looksUpOnlyWords() {
    // Twenty characters are the limit, and a single kana among them is enough; terms without
    // Japanese are refused.
    QVERIFY(isLookupSafeTerm(QString(19, 'a') + "ん"));
    QVERIFY(!isLookupSafeTerm(QString(21, u'語')));
    QVERIFY(!isLookupSafeTerm("word"));
    QVERIFY(!isLookupSafeTerm("단어"));
    // The long vowel mark passes here, although rejectionReason calls it noise.
    QVERIFY(isLookupSafeTerm("ー"));
}

void TestScanText::distinguishesWordsFromSentences_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<bool>("word");
    QTest::addColumn<QString>("plain");
    QTest::newRow("word") << "\n 食べる　" << true << "食べる";
    QTest::newRow("copied with a byte order mark")
        << QString(QChar(QChar::ByteOrderMark)) + "食べる" << true << "食べる";
    QTest::newRow("half width") << "ﾈｺ" << true << "ネコ";
    QTest::newRow("full stop") << "食べる。" << false << "食べる。";
    // Full-width forms are narrowed, so the wide mark becomes "!", while the Japanese full stop
    // above is kept.
    QTest::newRow("wide exclamation mark") << "食べる！" << false << "食べる!";
    QTest::newRow("two words") << "猫　犬" << false << "猫 犬";
    // One character over the limit for lookups makes the text a sentence, even without punctuation
    // or blanks.
    QTest::newRow("long") << QString(21, u'あ') << false << QString(21, u'あ');
    QTest::newRow("not Japanese") << "cat" << false << "cat";
}

void TestScanText::distinguishesWordsFromSentences() {
    QFETCH(QString, text);
    const SharedText shared = classifySharedText(text);
    QTEST(shared.kind == SharedTextKind::Word, "word");
    QTEST(shared.text, "plain");
}

QTEST_GUILESS_MAIN(TestScanText)
#include "test_scan_text.moc"
