/*
 * Draws pictures of text or loads them from a folder, has them recognized, and compares the text
 * that comes back with what the picture shows. The bytes of an image file go through read() to
 * recognizer_, while pictures of games go as a QImage with recognition_ to readGame, and resultOf
 * turns either request into its result or an exception. The joining of lines is also tested
 * without recognition, on boxes written by hand. In the expected texts a line break parts rows and
 * a tab parts a word from its meaning. The tests share one service with a generous time limit, so
 * those about running out of time build channels and a service of their own.
 */
#include "host/joined_lines.h"
#include "host/ocr_service.h"
#include "game/text_box.h"
#include "host/screen/ocr_result.h"
#include "native/ocr_recognizer.h"
#include "pictures_of_text.h"
#include "result_of.h"
#include <QBuffer>
#include <QImage>
#include <QPainter>
#include <QPainterPath>
#include <QtTest>

static QByteArray bytesOf(const QString &file) {
    QFile device(file);
    // A file that can't be opened gives no bytes instead of an error, so a missing picture shows
    // up in the test that compares its text.
    return device.open(QIODevice::ReadOnly) ? device.readAll() : QByteArray();
}

static QByteArray saved(const QImage &picture, const char *format) {
    QBuffer device;
    // The format has to be named, since a buffer has no file name whose ending could tell it. The
    // writer opens the buffer by itself.
    picture.save(&device, format);
    return device.data();
}

/// A JPEG with an EXIF orientation, as cameras write it: 6 is a quarter turn to the right.
static QByteArray turned(const QImage &picture, char orientation) {
    // The length is passed along because the segment is full of zero bytes, at the first of which
    // a plain C string would end. Its own length field, 0x22 or 34, counts all but the two bytes
    // of the marker, so any change in size has to be made there and in the 36 alike.
    QByteArray exif(
        "\xFF\xE1\0\x22"
        "Exif\0\0"
        "MM\0*\0\0\0\x08"
        "\0\x01"
        "\x01\x12\0\x03\0\0\0\x01\0\0\0\0"
        "\0\0\0\0",
        36);
    // The single entry begins at byte 20, and its value takes bytes 28 and 29. MM means that the
    // high byte comes first, so a small number such as 6 belongs in byte 29.
    exif[29] = orientation;
    // The segment goes behind the first two bytes of the JPEG, which mark the start of the image
    // and have to stay in front.
    return saved(picture, "JPEG").insert(2, exif);
}

class TestOcrService : public QObject {
    Q_OBJECT
private slots:
    // Qt Test runs the private slots in the order of their declaration. One that ends in _data
    // runs before its namesake and fills the table whose rows the test then goes through one at a
    // time.
    void readsPictures_data();
    void readsPictures();
    void readsWordsSideBySide();
    void readsSingleKanji();
    void tellsWhatIsHardlyLegible();
    void readsMeaningsBesideWords_data();
    void readsMeaningsBesideWords();
    void readsMeaningsInBrackets();
    void readsNoWordsInMarks();
    void readsNothingBetweenColumns();
    void readsKoreanAboveSentences();
    void readsKoreanTimesOfMessages();
    void readsNoLetterBehindComma();
    void readsNoLetterBesideAnother();
    void readsKanjiBehindBullets();
    void readsThinLettersOfLists();
    void readsMeaningsBelowWords();
    void keepsSentencesWhole_data();
    void keepsSentencesWhole();
    void joinsFuriganaWithWords();
    void tellsTextsApart();
    void readsFlatLetterAtTheBeginning();
    void readsListsOfShortWords_data();
    void readsListsOfShortWords();
    void readsSlantedLists_data();
    void readsSlantedLists();
    void readsAllRowsOfSlantedPhoto();
    void readsLongPicturesToTheirEnd();
    void readsGameWithRareKanji();
    void tellsQuestionsFromNumbers();
    void tellsCriesFromWords();
    void readsSignsOfGames_data();
    void readsSignsOfGames();
    void readsShortRowsWithFurigana();
    void readsLinesAboveButtons();
    void readsSeeThroughBoxes();
    void readsOutlinedText();
    void readsKanjiThatTesseractLacks_data();
    void readsKanjiThatTesseractLacks();
    void readsColumnsOfRareKanji();
    void readsShortNames();
    void readsWordsOfMenus();
    void tellsCheckBoxesFromLetters();
    void readsNoEmoji();
    void readsBoldKanjiInShadow();
    void readsDenseKanjiOfBlurredPhotos();
    void tellsDaysFromSquaresInColumns();
    void joinsSentencesOfSpeechBubbles();
    void readsTextOnNothing_data();
    void readsTextOnNothing();
    void turnsPicturesAsTheCameraWasHeld();
    void readsPicturesOnTheirSide();
    void endsWellWithAnyFile_data();
    void endsWellWithAnyFile();
    void survivesLineWithoutLetters();
    void readsOneAfterAnother();
    void givesUpWhatTakesTooLong();
    void returnsWhatItReadInTime();
    void stopsWhenNobodyWaits();
    void keepsTheWindowAlive();

private:
    // The picture goes in as an encoded file, so decoding and turning are tested along with the
    // reading. A request that fails throws from resultOf and fails the test, rather than giving an
    // empty text.
    QString read(const QByteArray &file) {
        return resultOf(recognizer_.recognize(file)).lines.join("\n");
    }
    // Stacks copies of one picture, so that the text is known and the work grows with the number
    // of parts. The painter is a temporary that ends with its statement, so none is active on the
    // page when it is saved.
    QByteArray longPage(int parts) const {
        const QImage part(folder_ + "/messages.png");
        QImage page(part.width(), parts * part.height(), QImage::Format_RGB32);
        for (int i = 0; i < parts; ++i) QPainter(&page).drawImage(0, i * part.height(), part);
        return saved(page, "PNG");
    }
    // The order of these members matters: the service and the recognizer are built with channels_,
    // which therefore has to be declared before them. Being destroyed in reverse, it also outlives
    // both.
    const QString folder_ = QT_TESTCASE_SOURCEDIR "/host/pictures";
    HostChannels channels_;
    OcrService recognition_{channels_, std::chrono::minutes(10)};  // for busy machines
    // Knows nothing but the channels. The service on the same channels does the reading and sets
    // the time limit, as the tests with a limit of their own show.
    OcrRecognizer recognizer_{channels_};
};

void TestOcrService::readsPictures_data() {
    QTest::addColumn<QString>("text");
    // The name of the picture becomes the name of the row, from which the test builds the path. A
    // picture added to these texts is thus tested without a change here.
    for (const auto &[picture, text] : textsOnPictures(folder_).asKeyValueRange())
        QTest::newRow(qPrintable(picture)) << text;
}

void TestOcrService::readsPictures() {
    QFETCH(QString, text);
    const QString read = this->read(bytesOf(folder_ + '/' + QTest::currentDataTag()));
    // Two wrong letters are forgiven in a whole picture, but the check of the spaces below
    // forgives nothing.
    QVERIFY2(wrongLetters(read, text) <= 2, qPrintable(read));
    // other spaces would split words
    static const QRegularExpression blank("(?<![はが]) ");
    // The lookbehind lets a space pass right after は or が, where a word ends anyway. One after any
    // other letter fails the test, as in 勉 強.
    QVERIFY2(!read.contains(blank), qPrintable(read));
}

void TestOcrService::readsSingleKanji() {
    // Each word is a row of its own here, and in the lists below a tab parts it from its Korean
    // meaning.
    QCOMPARE(read(bytesOf(folder_ + "/shopping.jpg")), "バナナ\nりんご\n卵\n弁当\n氷\n豆腐");
    // 恥 and 癖 were taken for columns with their furigana
    QCOMPARE(read(bytesOf(folder_ + "/furigana_list.png")),
        "傘\t우산\n鍵\t열쇠\n恥\t수치\n癖\t버릇\n机\t책상");
    QCOMPARE(read(bytesOf(folder_ + "/blurred_list.jpg")), "虹\t무지개\n霧\t안개\n紅葉\t단풍");
}

/// A list whose columns begin at the same places.
static QByteArray photographed(const QList<QStringList> &rows) {
    // A row may have up to three cells, which begin at 40, 168 and 326. An empty cell draws
    // nothing but keeps its place, so that the next one still moves on. Baselines are 45 apart:
    // the eighth row is at 50 + 45 * 7 = 365, which still fits into the height of 400.
    const QImage page = pictureOfText({600, 400}, "Noto Serif CJK JP", 30, [&](QPainter &painter) {
        for (int i = 0; i < rows.size(); ++i)
            for (int column = 0; column < rows[i].size(); ++column)
                painter.drawText(QList{40, 168, 326}[column], 50 + 45 * i, rows[i][column]);
    });
    return saved(page, "PNG");
}

/// はる　なつ was 春夏, and まち　たて　あな had 縦穴.
void TestOcrService::readsWordsSideBySide() {
    // The wide spaces come back as ordinary ones and the wide digits １１００ as 1100, so the expected
    // text isn't letter for letter what is drawn.
    QCOMPARE(read(photographed({{"まち　たて　あな"}, {"山　川　海　空　森"},
                 {"パン　ペン　ノート"}, {"時給１１００円　交通費支給"}})),
        "まち たて あな\n山 川 海 空 森\nパン ペン ノート\n時給1100円 交通費支給");
    // 間 and 金 were in both of the pieces that were found
    const QImage sign = pictureOfText({1000, 500}, "IPAexGothic", 34, [](QPainter &painter) {
        // Raised before each row is drawn, so that the baselines are 64, 128 and 192.
        int y = 0;
        for (const char *row :
            {"図書館の利用案内", "開館時間　九時から十九時", "敷金・礼金　一か月"})
            painter.drawText(50, y += 64, row);
    });
    // Whether the two pieces of a row are parted by a space or by a line break doesn't matter
    // here. What counts is that no letter is missing or doubled where they meet.
    QCOMPARE(read(saved(sign, "PNG")).replace(' ', '\n'),
        "図書館の利用案内\n開館時間\n九時から十九時\n敷金・礼金\n一か月");
}

void TestOcrService::tellsWhatIsHardlyLegible() {
    // Korean, which seems hardly legible as Japanese, is no doubt about the other rows
    QImage page = QImage::fromData(
        photographed({{"気象庁は災害に警戒"}, {"기상청은 재해를 경계하고 있습니다"}}));
    // The same page is read before and after the bar is drawn, so nothing but the bar can make the
    // difference.
    QCOMPARE(resultOf(recognizer_.recognize(saved(page, "PNG"))).unclear, "");
    // The letters are 30 wide and begin at 40, so the fourth one, は, begins at 40 + 3 * 30 = 130.
    // The bar covers nearly its whole width, but just 8 pixels of its height.
    QPainter(&page).fillRect(130, 32, 28, 8, Qt::black);  // は looks like な
    QVERIFY(!resultOf(recognizer_.recognize(saved(page, "PNG"))).unclear.isEmpty());
}

void TestOcrService::readsMeaningsBesideWords_data() {
    QTest::addColumn<QList<QStringList>>("rows");
    using Rows = QList<QStringList>;
    // The cells begin at the same places in each row, as in a vocabulary list: word, reading,
    // meaning. The rows of the other tables leave out cells or put all into one, so that the
    // columns are harder to find.
    QTest::newRow("table") << Rows{{"経済", "けいざい", "경제"}, {"環境", "かんきょう", "환경"},
        {"影響", "えいきょう", "영향"}, {"政治", "せいじ", "정치"},
        {"確かめる", "たしかめる", "확인하다"}, {"経験", "けいけん", "경험"},
        {"準備", "じゅんび", "준비"}};
    // 목 was 時, and 手 looks like 주
    QTest::newRow("single letters") << Rows{{"首", "くび", "목"}, {"手", "て", "손"},
        {"体", "からだ", "몸"}, {"部屋", "へや", "방"}, {"冬", "ふゆ", "겨울"}};
    QTest::newRow("meanings first") << Rows{{"옷", "服"}, {"신발", "靴"}, {"가게", "店"}};
    // "nose" was TOSe
    QTest::newRow("English") << Rows{
        {"はな", "nose"}, {"きる", "to wear"}, {"あめ", "rain"}, {"はし", "bridge"}};
    // しっかり was cut off where the readings begin
    QTest::newRow("with sentences") << Rows{{"友だち", "ともだち", "친구"},
        {"しっかり練習しましょう"}, {"準備", "じゅんび", "준비"}, {"ゆっくり準備しましょう"},
        {"学校", "がっこう", "학교"}, {"そっくりな帽子をもらった"}, {"環境", "かんきょう", "환경"}};
    // All of this is a single cell. The two spaces stand where the meaning begins, and the test
    // expects a tab there.
    QTest::newRow("in brackets") << Rows{{"学校(がっこう)  학교"}, {"直接(ちょくせつ)  직접"}};
    QTest::newRow("numbers") << Rows{{"一日"}, {"二日"}, {"三日"}, {"四日"}};  // 二 was 三
    // 설탕 was 婦, and 지식 2人
    QTest::newRow("behind brackets") << Rows{{"砂糖（さとう）설탕"}, {"知識（ちしき）지식"},
        {"来月（らいげつ）다음 달"}, {"谷（たに）골짜기"}, {"輸入（ゆにゅう）수입"}};
}

/// Korean was read as Japanese letters, such as かんきょう言.
void TestOcrService::readsMeaningsBesideWords() {
    QFETCH(QList<QStringList>, rows);
    QStringList words;
    // Derives the expected text from the drawn one. Cells are joined by tabs, two spaces become a
    // tab, and wide brackets become narrow ones with a tab behind them: 砂糖（さとう）설탕 is expected as
    // 砂糖(さとう), a tab and 설탕. A sentence alone in its row stays as it is.
    for (const QStringList &row : rows)
        words += row.join('\t').replace("  ", "\t").replace("（", "(").replace("）", ")\t");
    QCOMPARE(read(photographed(rows)), words.join(QChar(10)));
}

/// 숙제 was 信剤.
void TestOcrService::readsMeaningsInBrackets() {
    // The meaning keeps its brackets but is parted from the word by a tab, whether or not a space
    // was drawn between them as in the last row.
    QCOMPARE(read(photographed({{"宿題(숙제)"}, {"練習(연습)"}, {"教室 (교실)"}})),
        "宿題\t(숙제)\n練習\t(연습)\n教室\t(교실)");
}

/// ★ was 文, ☆ 六, and ↔ る.
void TestOcrService::readsNoWordsInMarks() {
    // Stars vanish together with the space behind them, while both kinds of double arrow come back
    // as →. The last two rows have no marks and have to stay untouched beside them.
    QCOMPARE(read(photographed({{"★ 比べる"}, {"☆ 戻る"}, {"上 ↔ 下"}, {"強い ⇔ 弱い"}, {"大文字"},
                 {"むしめがね"}})),
        "比べる\n戻る\n上→下\n強い→弱い\n大文字\nむしめがね");
}

/// The space before 벽 was taken for a word, and 壁 for nothing.
void TestOcrService::readsNothingBetweenColumns() {
    const QStringList read = this->read(bytesOf(folder_ + "/korean_list.jpg")).split('\n');
    // Just this row is checked, with its tab: the word has to be found and paired with its
    // meaning, and nothing may come between them.
    QVERIFY2(read.contains("壁\t벽"), qPrintable(read.join('|')));
}

/// 복습 was 号合, since the rows below it are Japanese.
void TestOcrService::readsKoreanAboveSentences() {
    const QList<QStringList> rows{{"복습"}, {"窓を開けてください。"},
        {"昨日、新しい靴を買いました。"}, {"電車が遅れて困りました。"}};
    // Compares the first row alone, since the sentences below are there to make the page look
    // Japanese.
    QCOMPARE(read(photographed(rows)).section('\n', 0, 0), "복습");
}

/// 오후 was taken for や名, since no Korean is in the same column.
void TestOcrService::readsKoreanTimesOfMessages() {
    const QString read = this->read(bytesOf(folder_ + "/korean_times.png"));
    QVERIFY2(read.contains("오후 9:35"), qPrintable(read));
}

/// The space there was taken for 和, which makes 和牛 of milk.
void TestOcrService::readsNoLetterBehindComma() {
    const QString read = this->read(bytesOf(folder_ + "/ingredients.jpg"));
    QVERIFY2(read.contains("バター、牛乳"), qPrintable(read));
}

/// 厳 was read as 上厳, and 荷 as 和荷.
void TestOcrService::readsNoLetterBesideAnother() {
    // The two fonts belong to the test, since each sentence is drawn in one of them. The whole
    // line is compared, so a doubled letter anywhere in it fails.
    for (const auto &[font, text] : {std::pair("Noto Sans CJK JP", "父はとても厳しい人だった。"),
             {"IPAGothic", "大きな荷物を運んでいる。"}}) {
        const QImage line = pictureOfText(
            {1200, 160}, font, 31,
            [text](QPainter &painter) {
                painter.setPen(Qt::white);
                painter.drawText(QRect(40, 50, 1150, 80), text);
            },
            QColor(20, 24, 60));
        QCOMPARE(read(saved(line, "PNG")), text);
    }
}

/// With its bullet, 辛 was taken for Korean.
void TestOcrService::readsKanjiBehindBullets() {
    // Japanese and Korean rows take turns, 51 pixels apart, so neither language can be taken for
    // that of the whole picture.
    const QImage list = pictureOfText({600, 240}, "Noto Sans CJK JP", 30, [](QPainter &painter) {
        int y = 0;
        for (const char *row : {"・辛い料理が好きです。", "매운 음식을 좋아합니다.",
                 "・早く起きなさい。", "일찍 일어나세요."})
            painter.drawText(40, y += 51, row);
    });
    const QString read = this->read(saved(list, "PNG"));
    // Looks for the words alone, so it doesn't matter whether the bullets or the Korean rows are
    // read well.
    for (const char *word : {"辛い料理", "早く起き"})
        QVERIFY2(read.contains(word), qPrintable(read));
}

/// Nothing was found beside their meanings.
void TestOcrService::readsThinLettersOfLists() {
    const QString read = this->read(bytesOf(folder_ + "/katakana_list.jpg"));
    for (const char *word : {"パン", "ペン", "ノート"})
        QVERIFY2(read.contains(word), qPrintable(read));
}

void TestOcrService::readsMeaningsBelowWords() {
    // Words in one row and their meanings in the next are paired by column. The empty middle cell
    // keeps the two pairs far apart, at 40 and 326.
    QCOMPARE(read(photographed({{"かみ", "", "はし"}, {"hair", "", "bridge"}})),
        "かみ\thair\nはし\tbridge");
}

void TestOcrService::keepsSentencesWhole_data() {
    QTest::addColumn<QString>("furigana");
    QTest::addColumn<QStringList>("tableBelow");
    // Each row switches one disturbance on and the other off: an empty furigana draws nothing, and
    // an empty list draws no table. A failure thus tells which of them cut the sentences.
    QTest::newRow("with furigana") << "かな" << QStringList();
    QTest::newRow("above a table") << "" << QStringList{"会う", "海", "高い", "犬"};
}

/// They were cut where furigana or the cells of a table begin, so that いま|したか gave 今 and 下.
void TestOcrService::keepsSentencesWhole() {
    QFETCH(QString, furigana);
    QFETCH(QStringList, tableBelow);
    const QStringList sentences{
        "子犬はそこにいましたか", "昨日はいい天気でしたね", "電車がまいりますので"};
    QImage page(700, 600, QImage::Format_RGB32);
    page.fill(Qt::white);
    QPainter painter(&page);
    QFont font("Noto Serif CJK JP");
    // Sets the font anew for each text, because the painter keeps a copy and wouldn't notice a new
    // size in font.
    const auto draw = [&](int size, int x, int y, const QString &text) {
        font.setPixelSize(size);
        painter.setFont(font);
        painter.drawText(x, y, text);
    };
    for (int i = 0; i < sentences.size(); ++i) {
        draw(40, 40, 80 + 85 * i, sentences[i]);
        // Puts small letters 41 above each baseline at 120, 200, 280 and 360. They follow no word,
        // and their beginnings are where the sentence was cut.
        for (int x = 120; x < 400; x += 80) draw(18, x, 39 + 85 * i, furigana);
    }
    // The table repeats each word at 40, 240 and 440, so its columns begin below the middle of the
    // sentences, which end above it at a baseline of 250.
    for (int i = 0; i < tableBelow.size(); ++i)
        for (int x = 40; x < 500; x += 200) draw(40, x, 350 + 60 * i, tableBelow[i]);
    // Painting has to end before the page is saved.
    painter.end();
    const QStringList read = this->read(saved(page, "PNG")).split('\n');
    // The sentences come first and are compared whole. What is read of the table below them is
    // left open.
    QCOMPARE(read.first(sentences.size()), sentences);
}

/// みが alone was taken for 実.
void TestOcrService::joinsFuriganaWithWords() {
    // Joins lines with boxes written by hand, so these cases depend on places and sizes alone and
    // not on what the recognizer finds.
    const auto joined = [](const QList<OcrLine> &lines) {
        QStringList texts;
        for (const OcrLine &line : withJoinedLines(lines)) texts += line.text;
        return texts.join('|');
    };
    const OcrLine word{.text = "磨く", .box = {220, 230, 115, 60}};
    // The reading is 36 high above a word of 60, and lies within its width: 225 to 288 against 220
    // to 335. It is put into brackets behind the kanji, in front of the く that it doesn't cover.
    QCOMPARE(joined({{.text = "みが", .box = {225, 208, 63, 36}}, word}), "磨(みが)く");
    // Here the upper line is 55 high and 110 wide, nearly as large as the word. It is a word of
    // its own, although it ends just 5 pixels above the other.
    QCOMPARE(joined({{.text = "はな", .box = {225, 170, 110, 55}}, word}), "はな|磨く");
    // Small enough for a reading, but it ends at 88 and the word begins at 220, so it isn't above
    // the word and stays alone.
    QCOMPARE(joined({{.text = "みが", .box = {25, 208, 63, 36}}, word}), "みが|磨く");
    const OcrLine sentence{.text = "駅の前で待つ", .box = {50, 51, 400, 74}};
    // Above a sentence the furigana is dropped instead of being put into brackets.
    QCOMPARE(joined({{.text = "えき まえ", .box = {60, 10, 200, 54}}, sentence}), sentence.text);
}

/// Words were broken at the end of rows below headings and beside the marks of messages.
void TestOcrService::tellsTextsApart() {
    const auto joined = [](const QList<OcrLine> &lines) {
        QString texts;
        // Writes a slash in front of a line that continues the one before it and a bar in front of
        // any other, so one string shows order, joining and breaks at once.
        for (const OcrLine &line : withJoinedLines(lines))
            texts += (line.goesOn ? "/" : "|") + line.text;
        return texts;
    };
    // The second half of the sentence begins at 376, below the first at 375. Between them in the
    // list comes a mark that is further left and only 29 high, and it mustn't break the sentence.
    // So the expected order differs from the given one: the mark and the time follow the whole
    // message, joined with each other.
    const OcrLine first{.text = "隣の人の野菜で、スー", .box = {375, 300, 720, 44}},
        read{.text = "既読", .box = {258, 360, 78, 29}},
        second{.text = "プを作ったよ", .box = {376, 360, 300, 42}},
        time{.text = "10:17", .box = {243, 394, 92, 23}},
        next{.text = "また作ってね", .box = {196, 490, 300, 44}};
    QCOMPARE(joined({first, read, second, time, next}),
        "|隣の人の野菜で、スー/プを作ったよ|既読/10:17|また作ってね");
    // Same boxes with other words, so that the marks are known in English and Korean, too.
    OcrLine inEnglish = read, inKorean = time;
    inEnglish.text = "Read";
    inKorean.text = "오전 10:17";
    QCOMPARE(joined({first, inEnglish, second, inKorean, next}),
        "|隣の人の野菜で、スー/プを作ったよ|Read/오전 10:17|また作ってね");
    // The time is to the right of the message in the same row, beginning 25 pixels behind its end
    // at 445. It neither joins the message nor continues it.
    QCOMPARE(joined({{.text = "聞いてみたら?", .box = {145, 300, 300, 44}},
                 {.text = "10:06", .box = {470, 310, 92, 23}}}),
        "|聞いてみたら?|10:06");
    // Both pieces at a height of 434 become one line without a space, and the row below continues
    // it although it begins 70 further left. The headings above are not drawn in, whatever their
    // width.
    QCOMPARE(joined({{.text = "第3課", .box = {180, 100, 400, 55}},
                 {.text = "となりの人", .box = {730, 230, 550, 102}},
                 {.text = "昨日、", .box = {270, 434, 200, 70}},
                 {.text = "隣の人が野菜を分", .box = {500, 434, 1320, 70}},
                 {.text = "けてくれた。", .box = {200, 560, 400, 70}}}),
        "|第3課|となりの人|昨日、隣の人が野菜を分/けてくれた。");
    // The number is 50 wide and 57 pixels in front of the sentence, at the same height. Unlike the
    // two pieces above, they stay apart.
    QCOMPARE(joined({{.text = "問題", .box = {180, 100, 400, 80}},
                 {.text = "1", .box = {193, 240, 50, 53}},
                 {.text = "荷物が重い。", .box = {300, 228, 600, 80}}}),
        "|問題|1|荷物が重い。");
}

/// The boxes of messages in a chat began after 一.
void TestOcrService::readsFlatLetterAtTheBeginning() {
    const QStringList messages{"一緒に行こう", "一番おいしい店", "一週間後に会おう"};
    const QImage chat = pictureOfText({1080, 1900}, "Noto Sans CJK JP", 42, [&](QPainter &painter) {
        for (int i = 0; i < messages.size(); ++i) {
            // Each box leaves 30 pixels on both sides: for the six letters of 一緒に行こう it is 60 + 42
            // * 6 = 312 wide and ends at 442, where the text ends at 412. So the flat 一 is the
            // first thing in the box and hardly any ink shows where it begins.
            painter.fillRect(130, 70 + 180 * i, 60 + 42 * int(messages[i].size()), 90, "#2f6fed");
            painter.setPen(Qt::white);
            painter.drawText(160, 130 + 180 * i, messages[i]);
        }
    });
    QCOMPARE(read(saved(chat, "PNG")), messages.join(QChar(10)));
}

void TestOcrService::readsListsOfShortWords_data() {
    QTest::addColumn<QStringList>("words");
    QTest::addColumn<int>("apart");
    // Rows 62 apart leave about 14 pixels between letters of 48, so letters below each other are
    // nearly as close as those side by side, which is what makes rows look like columns.
    QTest::newRow("close rows") << QStringList{"天気", "電車", "学校", "先生", "友達", "図書",
                                       "銀行", "病院"}
                                << 62;
    QTest::newRow("single kanji") << QStringList{"山", "海", "雪", "花", "木", "犬", "水", "火"}
                                  << 110;
    QTest::newRow("close kanji with meanings")
        << QStringList{"山\tmountain", "空\tsky", "花\tflower", "木\ttree", "水\twater", "火\tfire"}
        << 62;
}

/// Which were taken for columns.
void TestOcrService::readsListsOfShortWords() {
    QFETCH(QStringList, words);
    QFETCH(int, apart);
    const QImage page = pictureOfText(
        {900, 100 + apart * int(words.size())}, "Noto Serif CJK JP", 48,
        [&](QPainter &painter) {
            // The tab of the expected text is drawn as four wide spaces, a gap of 192 pixels.
            for (int i = 0; i < words.size(); ++i)
                painter.drawText(100, 100 + i * apart, QString(words[i]).replace("\t", "　　　　"));
        },
        "#d8d0c0");
    QCOMPARE(read(saved(page, "PNG")), words.join(QChar(10)));
}

void TestOcrService::readsSlantedLists_data() {
    QTest::addColumn<int>("degrees");
    // Both directions are tested, and the names of the rows tell the angle.
    for (const int degrees : {-3, 2, 12}) QTest::addRow("%d°", degrees) << degrees;
}

/// Their words were joined with the meanings of other rows, or with none.
void TestOcrService::readsSlantedLists() {
    QFETCH(int, degrees);
    const QStringList rows{"はし\t다리", "かみ\t종이", "あめ\t사탕", "くも\t구름", "はな\t꽃잎",
        "かわ\t가죽", "せき\t기침", "いし\t의사"};
    const QImage page = pictureOfText(
        {1200, 1100}, "Noto Sans CJK KR", 46,
        [&](QPainter &painter) {
            // Turns about the middle of the page, so the places below are counted from there. At
            // 12 degrees a meaning, 540 to the right of its word, is 540 * sin 12° or about 112
            // pixels lower, which is more than the 100 between two rows. Pairing by height alone
            // would take the meaning of another row.
            painter.translate(600, 550);
            painter.rotate(degrees);
            for (int i = 0; i < rows.size(); ++i) {
                painter.drawText(-360, 100 * i - 330, rows[i].section('\t', 0, 0));
                painter.drawText(180, 100 * i - 330, rows[i].section('\t', 1));
            }
        },
        "#e8e4da");
    QCOMPARE(read(saved(page, "PNG")), rows.join(QChar(10)));
}

/// Which were taken for short columns side by side.
void TestOcrService::readsAllRowsOfSlantedPhoto() {
    const QString read = this->read(bytesOf(folder_ + "/slanted.jpg"));
    // Some parts of the photo are looked for instead of the whole text, from several of its rows,
    // so that losing one of them fails.
    for (const char *row :
        {"かぜ薬", "発熱", "7才未満は服用しないこと", "乗り物の運転", "使用期限"})
        QVERIFY2(read.contains(row), qPrintable(read));
}

void TestOcrService::readsLongPicturesToTheirEnd() {
    constexpr int parts = 16;
    const QString text = textsOnPictures(folder_)["messages.png"],
                  read = this->read(longPage(parts));
    // The allowance grows with the picture: two letters for each part, 32 in all. A part that is
    // missing at the end costs more than that.
    QVERIFY2(wrongLetters(read, text.repeated(parts)) <= 2 * parts, qPrintable(read));
}

/// An unsure line mustn't make the others worse.
void TestOcrService::readsGameWithRareKanji() {
    // The line breaks of the columns don't matter here, since the letters are counted with
    // wrongLetters, of which four may be wrong.
    const QString read =
        resultOf(readGame(recognition_, QImage(folder_ + "/vertical_game.png"))).text();
    const QString text =
        "禅智内供の鼻と云えば、池の尾で知らない者はない。長さは五六寸あって上唇の上から顋の下まで"
        "下っている。";
    QVERIFY2(wrongLetters(read, text) <= 4, qPrintable(read));
}

void TestOcrService::tellsQuestionsFromNumbers() {
    // The mark and the digit look alike in a short line and have to be told apart by what is in
    // front of them.
    for (const QString line : {"二人で?", "その2"})
        QCOMPARE(resultOf(readGame(recognition_, textBox(line))).text(), line);
}

void TestOcrService::tellsCriesFromWords() {
    // The small っ of a cry and the large つ of a word differ in little but size, and these lines
    // have few other letters to compare it with. むっつ has both.
    for (const QString line :
        {"えっ。", "わっ。", "ぐっ。", "むっ。", "くっ……", "くつ。", "いつ。", "むっつ。"})
        QCOMPARE(resultOf(readGame(recognition_, textBox(line))).text(), line);
}

void TestOcrService::readsSignsOfGames_data() {
    QTest::addColumn<QString>("shown");
    QTest::addColumn<QString>("text");
    // The first column is drawn and the second expected. They differ where a wide question mark
    // comes back as a narrow one, and where the icon at the end of the text has to vanish.
    QTest::newRow("wave dashes") << "〜はやめてよ〜" << "〜はやめてよ〜";
    QTest::newRow("between letters") << "え〜っと、朝〜晩" << "え〜っと、朝〜晩";
    // The backslash changes nothing in the value, which is three question marks.
    QTest::newRow("somebody unknown") << "？？？" << "??\?";
    QTest::newRow("quotation marks") << "「うん」" << "「うん」";
    QTest::newRow("silence before a question") << "「……え？」" << "「……え?」";
    QTest::newRow("full stop after a silence") << "「ええ……。」" << "「ええ……。」";
    QTest::newRow("a filled icon behind the text") << "本当に？▼" << "本当に?";
    QTest::newRow("a hollow one") << "え、ええっ？ ▽" << "え、ええっ?";
    QTest::newRow("two pieces that share a letter") << "うん、行こう。" << "うん、行こう。";
    QTest::newRow("an icon as large as the letters") << "わかった▼" << "わかった";
}

void TestOcrService::readsSignsOfGames() {
    QFETCH(QString, shown);
    // Compares with the column named text, whereas shown is what gets drawn.
    QTEST(resultOf(readGame(recognition_, textBox(shown, {400, 80}))).text(), "text");
}

/// Which were taken for short columns side by side, as 一緒 and 二人 are, or read together with
/// their furigana.
void TestOcrService::readsShortRowsWithFurigana() {
    const auto addText = [](QImage &picture, QPoint place, int size, const QString &text) {
        QPainter painter(&picture);
        QFont font("Noto Sans CJK JP");
        font.setPixelSize(size);
        painter.setFont(font);
        painter.setPen(Qt::white);
        painter.drawText(place, text);
    };
    const auto readingOf = [&](const QImage &picture) {
        return resultOf(readGame(recognition_, picture)).text();
    };
    // Each row comes with its furigana and the baseline on which that is drawn.
    for (const auto &[row, furigana, bottom] : {std::tuple("錆びている。", "さ", 22),
             {"嘘でしょう！", "うそ", 22}, {"俺？", "おれ", 25}, {"猫", "ねこ", 25}}) {
        QImage picture = textBox(row);
        // Furigana of 12 pixels is half as wide as 6 for each letter, so this centres it on 46: さ
        // goes from 40 to 52 and うそ from 34 to 58.
        addText(picture, {46 - 6 * int(QString(furigana).size()), bottom}, 12, furigana);
        // Some rows are drawn with wide signs, so the expected text is put into its plain form
        // first.
        QCOMPARE(readingOf(picture), plainLetters(row));
    }
    // The counterpart: real columns of two letters, which must not be read as rows. Letters follow
    // at 29 downwards and the columns are 42 apart, with the right one first, whereas reading in
    // rows would give 二一人緒. Whether a line break parts the columns is left open.
    QImage columns = textBox("", {300, 240});
    for (const auto &[place, letter] :
        {std::pair(QPoint(180, 70), "一"), {{180, 99}, "緒"}, {{138, 70}, "二"}, {{138, 99}, "人"}})
        addText(columns, place, 28, letter);
    QCOMPARE(readingOf(columns).remove('\n'), "一緒二人");
}

/// The buttons are wider than the line, but have smaller letters.
void TestOcrService::readsLinesAboveButtons() {
    for (const QString line : {"「……そうだ」", "待て!", "誰だ?"}) {
        const QImage box = pictureOfText({880, 214}, "Noto Sans CJK JP", 26, [&](QPainter &game) {
            game.drawText(30, 41, line);
            QFont small = game.font();
            // Letters of 16 against the 26 of the line. The buttons begin at 460, to the right of
            // where the line ends, and are far below it.
            small.setPixelSize(16);
            game.setFont(small);
            game.drawText(460, 204, "SAVE   LOAD   AUTO   SKIP   LOG");
        });
        // The line has to come first and without anything of the buttons. These may follow in rows
        // of their own.
        QCOMPARE(resultOf(readGame(recognition_, box)).text().section('\n', 0, 0), line);
    }
}

/// The signs at their ends were cut off.
void TestOcrService::readsSeeThroughBoxes() {
    for (const auto &[size, line] : {std::pair(20, "「お前、本当に何も覚えていないのか?」"),
             {36, "「お前、本当に何も覚えていないのか?」"},
             {36, "静かな湖の底には、昔の町が沈んでいる。"}}) {
        const QImage game =
            pictureOfText({900, 90}, "Noto Serif CJK JP", size, [&](QPainter &painter) {
                // Stripes of all hues, 40 wide and 75 apart, give the ground many edges behind the
                // text.
                for (int part = 0; part < 12; ++part)
                    painter.fillRect(75 * part, 0, 40, 90, QColor::fromHsv(30 * part, 90, 255));
                // Covers the stripes with a dark colour of about half opacity, 130 of 255, so that
                // they still shine through. The text comes after it and stays fully white.
                painter.fillRect(painter.viewport(), QColor(10, 12, 30, 130));
                painter.setPen(Qt::white);
                painter.drawText(28, 55, QString(line).replace("?", "？"));
            });
        QCOMPARE(resultOf(readGame(recognition_, game)).text(), line);
    }
}

/// White letters with a black outline, by default on a background between both.
static QImage outlinedText(const QString &line, QSize size, QPoint place, QFont::Weight weight,
    int outline, const QColor &ground = {}) {
    QImage picture(size, QImage::Format_RGB32);
    QPainter painter(&picture);
    // An outline of more than 2 gets a slanted gradient from green to sand, a thinner one an
    // upright gradient of browns. So the width that a test passes also chooses the ground, unless
    // it passes a colour.
    QLinearGradient sky(0, 0, outline > 2 ? size.width() : 0, size.height());
    sky.setColorAt(0, outline > 2 ? "#4a7a3a" : "#9b7767");
    sky.setColorAt(1, outline > 2 ? "#c8a070" : "#c98a6b");
    painter.fillRect(picture.rect(), ground.isValid() ? QBrush(ground) : sky);
    painter.setRenderHint(QPainter::Antialiasing);
    QFont font("Noto Sans CJK JP");
    font.setPixelSize(28);
    font.setWeight(weight);
    QPainterPath letters;
    letters.addText(place, font, QString(line).replace("?", "？").replace("!", "！"));
    // The stroke has to come before the filling. Half of it lies inside the letters and is covered
    // with white afterwards, so an outline of 5 leaves 2.5 pixels around them, and one of 2 just a
    // single pixel.
    painter.strokePath(
        letters, QPen(Qt::black, outline, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.fillPath(letters, Qt::white);
    return picture;
}

/// 口 encloses the background too. A thin outline has gaps, through which こ was lost, and 古 was
/// taken for ☆.
void TestOcrService::readsOutlinedText() {
    // The pen of 5 closes the outline, so ground is shut in by the letters, as in the 口 of 入り口.
    // The lines after these have a pen of 2, which leaves gaps.
    for (const QString line : {"うん?", "入り口は北だ。"})
        QCOMPARE(resultOf(readGame(recognition_,
                              outlinedText(line, {400, 80}, {32, 52}, QFont::Normal, 5)))
                     .text(),
            line);
    for (const QString line : {"この鍵だ。", "古びた鍵を手に入れた!"})
        QCOMPARE(resultOf(readGame(recognition_,
                              outlinedText(line, {1050, 162}, {45, 60}, QFont::Bold, 2)))
                     .text(),
            line);
    // the outline of ろ encloses ground that is nearly or quite as light as the letters
    for (const QColor ground : {"#aaaaaa", "#d0d0d0", "#ffffff"})
        for (const QString line : {"早く起きろ!", "やめろ、撃つな!", "電話線が切られている。"})
            QCOMPARE(
                resultOf(readGame(recognition_,
                             outlinedText(line, {600, 80}, {32, 52}, QFont::Normal, 4, ground)))
                    .text(),
                line);
    // short words on ground as light as they are, and dark letters with a light outline
    for (const QString word : {"学校", "保存", "装備"})
        QCOMPARE(resultOf(readGame(recognition_,
                              outlinedText(word, {160, 80}, {32, 52}, QFont::Normal, 4, "#f4f4f4")))
                     .text(),
            word);
    for (const QString line : {"遅れたことを謝った。", "牛肉より豚肉の方が安い。"}) {
        QImage game = outlinedText(line, {600, 80}, {32, 52}, QFont::Normal, 4);
        // Turns the white letters black and their outline white, and the ground into its opposite
        // colours.
        game.invertPixels();
        QCOMPARE(resultOf(readGame(recognition_, game)).text(), line);
    }
    // without an outline, its ground encloses only some of the letters
    QVERIFY(read(bytesOf(folder_ + "/sign.jpg")).startsWith("東京駅方面"));
}

void TestOcrService::readsKanjiThatTesseractLacks_data() {
    QTest::addColumn<QString>("line");
    // Every line is its own name in the table, so a failure shows the text. All of it has to be
    // right, as rare kanji are easily replaced by a common one that looks alike.
    for (const char *line :
        {"兄の仇、汝を斧で討つ。", "梯子の棘に触れるな。", "囮の傭兵は屍になった。",
            "儂の翡翠を攫ったな!", "鴉と鼠が壺に嵌まった。", "弩と矛で殺戮を始めた。",
            "篝火と蝋燭が消えた。", "憑いた悪霊の祟りだ。", "蝉の声と、匂いを嗅ぐ蛾。",
            "国王陛下、薬草をお使いください。", "焚き火で頬を染め、琥珀を睨んだ。",
            "敵の攻撃で全滅した。", "鞄を持つ霧の中の兜の兵士が襲う。",
            "毒蜘蛛が、呟きながら咳き込む。", "この飴、甘い。鋏を貸して。お粥を食べた。",
            "卑怯な人質を庇い、躊躇した。", "屍", "翡翠",
            // whose halves are letters, too, or which are taken for those above
            "次の仙人の様子を話した。", "液体の差を行ごとに放送する。", "球場の陣地で吉と出た。"})
        QTest::newRow(line) << line;
}

/// 仇 was 仙, 汝 液, 梯子 様子, and 屍 nothing.
void TestOcrService::readsKanjiThatTesseractLacks() {
    QFETCH(QString, line);
    // Letters of just 18 pixels, dark on light paper, without a box or an outline.
    const QImage small = pictureOfText(
        {500, 70}, "Noto Serif CJK JP", 18,
        [&](QPainter &painter) { painter.drawText(20, 40, line); }, "#f0e8d8");
    // The same line as a text box, with an outline and in small print, so that a kanji isn't
    // recognized in just one style. A failure doesn't tell in which of the three it was.
    for (const QImage &picture : {textBox(line, {900, 140}),
             outlinedText(line, {900, 162}, {45, 60}, QFont::Bold, 3), small})
        QCOMPARE(resultOf(readGame(recognition_, picture)).text(), line);
}

void TestOcrService::readsColumnsOfRareKanji() {
    const QStringList columns{"傭兵の屍を越えて進め", "兄の仇を斧で討つのだ"};
    const QImage page = pictureOfText({300, 460}, "Noto Serif CJK JP", 32, [&](QPainter &painter) {
        // Columns go from right to left, the first at 200 and the second at 130. Letters of 32 are
        // 38 apart downwards, so the tenth is at 60 + 38 * 9 = 402 and still on the page.
        for (int column = 0; column < columns.size(); ++column)
            for (int i = 0; i < columns[column].size(); ++i)
                painter.drawText(200 - 70 * column, 60 + 38 * i, columns[column][i]);
    });
    QCOMPARE(resultOf(readGame(recognition_, page)).text(), columns.join(QChar(10)));
}

void TestOcrService::readsShortNames() {
    // With one to three letters there is little to judge size, rows or columns by, so each name is
    // tried in a box of two heights.
    for (const int height : {80, 60})
        for (const QString name : {"猫", "母", "男", "葵", "勇者", "シン", "レイ"})
            QCOMPARE(resultOf(readGame(recognition_, textBox(name, {240, height}))).text(), name);
}

/// The upper part of 買 was taken for furigana, so that 具つ was left.
void TestOcrService::readsWordsOfMenus() {
    for (const int size : {22, 34}) {
        // The picture grows with the letters: 88 by 44 for letters of 22, with the text beginning
        // at 11 on a baseline of 29. So both sizes have the same narrow margins.
        const QImage menu = pictureOfText({4 * size, 2 * size}, "Noto Sans CJK JP", size,
            [size](QPainter &painter) { painter.drawText(size / 2, 4 * size / 3, "買う"); });
        QCOMPARE(resultOf(readGame(recognition_, menu)).text(), "買う");
    }
}

void TestOcrService::tellsCheckBoxesFromLetters() {
    const QImage form = pictureOfText({900, 260}, "Noto Serif CJK JP", 36, [&](QPainter &painter) {
        QFont bold = painter.font();
        bold.setBold(true);
        painter.setFont(bold);
        painter.setPen(QPen(Qt::black, 3));
        // A box to tick is 29 wide and high, close to the size of a letter, and ends 11 pixels in
        // front of its word. It has to vanish from the text.
        painter.drawRect(50, 50, 29, 29);
        painter.drawText(90, 78, "現金");
        painter.drawRect(300, 50, 29, 29);
        painter.drawText(340, 78, "口座振替");
        painter.drawText(50, 180, "非常口の中");
        // A printed 口 within a word, which has to stay although it is a square, too.
        painter.drawText(50, 240, "人　が多い");
        // Fills the wide space that was left in the line above. After 人 it reaches from 86 to 122,
        // and the square from 90 to 118, so it stands where a letter belongs and has to be read as
        // one.
        painter.drawRect(90, 212, 28, 27);  // 口 as some write it
        painter.drawText(536, 180, "紅をつける");
        // Also a letter, but at the beginning of its word, where the boxes to tick are as well. It
        // is smaller than those, 21 by 20, and 9 pixels in front of 紅.
        painter.drawRect(506, 156, 21, 20);
    });
    QCOMPARE(read(saved(form, "PNG")), "現金\n口座振替\n非常口の中\n口紅をつける\n人口が多い");
}

void TestOcrService::readsNoEmoji() {
    const QImage chat = pictureOfText({700, 480}, "Noto Sans CJK JP", 44, [](QPainter &painter) {
        const auto drawFace = [&](int x, int y) {
            painter.setPen(Qt::NoPen);
            painter.setBrush(QColor("#fdd835"));
            painter.drawEllipse(x, y, 50, 50);
            painter.setBrush(QColor("#422b0d"));
            for (const QRect &part : {QRect(12, 14, 7, 10), {31, 14, 7, 10}, {12, 30, 26, 10}})
                painter.drawEllipse(part.translated(x, y));
            // Sets the pen back, since drawing the face switches it off and the texts that follow
            // need it.
            painter.setPen(Qt::black);
        };
        painter.drawText(40, 80, "今は寝てる");
        // Five letters of 44 end at 260, so the face is as close to them as another letter would
        // be, with more text right behind it. The expected line has a space in its place.
        drawFace(264, 39);
        painter.drawText(320, 80, "明日行く");
        painter.drawText(40, 180, "元気だよ");
        drawFace(220, 139);
        drawFace(276, 139);
        // Alone in its row, where it must not give a line at all.
        drawFace(40, 239);
        painter.drawText(40, 350, "駅で待つ");
        // Red letters directly behind black ones, at 40 + 4 * 44 = 216. They show that colour
        // alone doesn't make an emoji, as the round bullet below shows for a filled circle.
        painter.setPen("#d02020");
        painter.drawText(216, 350, "友達");
        painter.setPen(Qt::black);
        painter.drawText(40, 450, "●古い電池を捨てる");
    });
    QCOMPARE(
        read(saved(chat, "PNG")), "今は寝てる 明日行く\n元気だよ\n駅で待つ友達\n古い電池を捨てる");
}

/// They were taken for emoji, since lit paper had the commonest colour but that of the shadow.
void TestOcrService::readsBoldKanjiInShadow() {
    const QImage sign = pictureOfText({1100, 160}, "Noto Sans CJK JP", 80, [](QPainter &painter) {
        // The light changes between 400 and 700 and stays even on both sides. The ten letters
        // reach from 40 to 840, so the first four are in full shadow and the last ones on lit
        // paper.
        QLinearGradient light(400, 0, 700, 0);
        light.setColorAt(0, "#867b66");
        light.setColorAt(1, "#dbcaa8");
        painter.fillRect(0, 0, 1100, 160, light);
        QFont bold = painter.font();
        bold.setBold(true);
        painter.setFont(bold);
        painter.setPen("#2e1d12");
        painter.drawText(40, 110, "犬は木の下で待つこと");
    });
    QCOMPARE(read(saved(sign, "PNG")), "犬は木の下で待つこと");
}

/// Whose strokes merge, so that 警 was taken for an emoji.
void TestOcrService::readsDenseKanjiOfBlurredPhotos() {
    const QString line = "手紙を書いて、警察へ行く。";
    const QImage page = pictureOfText(
        {600, 90}, "Noto Sans CJK JP", 30,
        [&](QPainter &painter) { painter.drawText(30, 60, line); }, "#e0d8c8");
    // Shrinking to a height of 50 leaves letters of about 17 pixels. Enlarged again to the old
    // size, they keep their place but have lost the gaps between fine strokes.
    const QImage far = page.scaledToHeight(50, Qt::SmoothTransformation);
    QCOMPARE(read(saved(
                 far.scaled(page.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation), "PNG")),
        line);
}

/// The halves of 日 were taken for the frame of 口.
void TestOcrService::tellsDaysFromSquaresInColumns() {
    // 日 and 口 are both among these columns, so neither may be read at the cost of the other.
    const QStringList columns{"昨日は日曜日だった", "今日も日本で働いた", "人口が増えている国"};
    const QImage novel = pictureOfText(
        {500, 600}, "Noto Serif CJK JP", 48,
        [&](QPainter &painter) {
            for (int column = 0; column < columns.size(); ++column)
                for (int i = 0; i < columns[column].size(); ++i)
                    painter.drawText(380 - 100 * column, 90 + 52 * i, columns[column].sliced(i, 1));
        },
        "#f8f3e4");
    QCOMPARE(read(saved(novel, "PNG")), columns.join(QChar(10)));
}

void TestOcrService::joinsSentencesOfSpeechBubbles() {
    const QStringList read = this->read(bytesOf(folder_ + "/short_bubbles.png")).split('\n');
    // The words have to be whole lines, as the list is searched for equal entries: a sentence that
    // stays broken fails, and so does 早く when it is joined with another bubble.
    QVERIFY2(read.contains("約束しただろ"), qPrintable(read.join('|')));
    QVERIFY2(read.contains("早く"), qPrintable(read.join('|')));
}

void TestOcrService::readsTextOnNothing_data() {
    QTest::addColumn<QColor>("colour");
    QTest::newRow("black") << QColor(Qt::black);
    QTest::newRow("white") << QColor(Qt::white);
}

void TestOcrService::readsTextOnNothing() {
    QFETCH(QColor, colour);
    // Inverted, the dark letters become bright and the paper dark. Used as the alpha channel
    // below, that makes the letters opaque and the paper transparent.
    QImage ink = QImage(folder_ + "/messages.png").convertToFormat(QImage::Format_Grayscale8);
    ink.invertPixels();
    QImage picture(ink.size(), QImage::Format_ARGB32);
    // One colour everywhere, so the text exists in the transparency alone. Dropping the alpha
    // channel, or laying the picture on a ground of the same colour, would leave a plain surface.
    picture.fill(colour);
    picture.setAlphaChannel(ink);
    QVERIFY(read(saved(picture, "PNG")).contains("明日の会議"));
}

void TestOcrService::turnsPicturesAsTheCameraWasHeld() {
    // The sign is turned a quarter to the left, and the orientation 6 tells to turn it to the
    // right again. Both have to match for the text to be upright.
    const QImage sign(folder_ + "/sign.jpg");
    QVERIFY(
        read(turned(sign.transformed(QTransform().rotate(-90)), 6)).contains("曲がってください"));
}

/// As in photos from chats and scanners, whose files don't tell.
void TestOcrService::readsPicturesOnTheirSide() {
    for (const int angle : {90, 180, 270}) {
        const QImage sign = QImage(folder_ + "/sign.jpg").transformed(QTransform().rotate(angle));
        // Saved without an orientation, so the text itself has to tell which way is up.
        QVERIFY(read(saved(sign, "JPEG")).contains("曲がってください"));
    }
    for (const QString &word : {"本屋", "援助", "いちご", "上田さん"}) {  // some were コ and 때짧
        const QImage page = QImage::fromData(photographed({{word}}));
        // A single short word on its head gives little to judge by. It has to come back exactly,
        // since letters on their head can look like others.
        QCOMPARE(read(saved(page.transformed(QTransform().rotate(180)), "PNG")), word);
    }
}

void TestOcrService::endsWellWithAnyFile_data() {
    QTest::addColumn<QByteArray>("file");
    const QByteArray photo = bytesOf(folder_ + "/photo.jpg");
    // 8000 * 5000 is 40,000,000 pixels. The last row of the table is one pixel wider and so has
    // 40,005,000, with a single bit for each to keep it small in memory.
    QImage huge(8000, 5000, QImage::Format_RGB32);
    huge.fill(Qt::white);
    QTest::newRow("nothing") << QByteArray();
    QTest::newRow("text") << QByteArray("日本語のテキスト");
    QTest::newRow("only the beginning") << photo.first(300);
    // Begins like a real photo, so it isn't turned away at the first bytes and fails while being
    // decoded.
    QTest::newRow("noise") << photo.first(2000) + QByteArray(20'000, 'x');
    QTest::newRow("a single pixel") << saved(QImage(1, 1, QImage::Format_ARGB32), "PNG");
    QTest::newRow("40 million white pixels") << saved(huge, "PNG");
    QTest::newRow("too many pixels") << saved(QImage(8001, 5000, QImage::Format_Mono), "PNG");
}

void TestOcrService::endsWellWithAnyFile() {
    QFETCH(QByteArray, file);
    // Files that can't be read give an empty text like pictures without any, and no exception,
    // which would fail the test here.
    QCOMPARE(read(file), "");
}

/// The recognizer finds none in this heading, so that there are no alternatives either.
void TestOcrService::survivesLineWithoutLetters() {
    // Asks the service directly, since the mode for alternatives is passed there and read() has no
    // place for it.
    QVERIFY(resultOf(recognition_.read(QImage(folder_ + "/heading.png"), {}, OcrMode::Alternatives))
            .isEmpty());
}

void TestOcrService::readsOneAfterAnother() {
    const QByteArray sign = bytesOf(folder_ + "/sign.jpg"), dark = bytesOf(folder_ + "/dark.png");
    // Both requests are made before either result is asked for, and the later one is fetched
    // first. So the second mustn't disturb the first, nor its result be mixed up with it.
    const auto first = recognizer_.recognize(sign), second = recognizer_.recognize(dark);
    QVERIFY(resultOf(second).lines.join("").contains("カレー"));
    QVERIFY(resultOf(first).lines.join("").contains("東京駅"));
}

void TestOcrService::givesUpWhatTakesTooLong() {
    HostChannels channels;
    // A service of its own, as 10 milliseconds are too short for even one line of the photo. That
    // ends in an exception, whereas a limit that lets some lines through gives those.
    OcrService recognition(channels, std::chrono::milliseconds(10));
    QVERIFY_THROWS_EXCEPTION(ChannelFailure,
        resultOf(OcrRecognizer(channels).recognize(bytesOf(folder_ + "/photo.jpg"))));
}

void TestOcrService::returnsWhatItReadInTime() {
    const QByteArray page = longPage(8);
    QElapsedTimer time;
    time.start();
    const QStringList all = resultOf(recognizer_.recognize(page)).lines;
    RecognizedText some;
    // The right limit depends on the machine, so it is found by trying: from a quarter of the time
    // for the whole page, a quarter more each time. After 8000 milliseconds for all, the tries are
    // 2000, 2500, 3125 and so on, until at least one line is returned.
    for (qint64 limit = time.elapsed() / 4; some.lines.isEmpty(); limit += limit / 4) {
        HostChannels channels;
        // The limit is fixed when a service is made, so each try needs a new one.
        OcrService recognition(channels, std::chrono::milliseconds(limit));
        try {
            some = resultOf(OcrRecognizer(channels).recognize(page));
        } catch (const ChannelFailure &) {}  // not even the first line
    }
    // The result has to be a part, has to say that something is unread, and has to begin where the
    // whole text begins.
    QVERIFY(some.lines.size() < all.size());
    QVERIFY(some.unread > 0);
    QCOMPARE(some.lines.first(), all.first());
}

void TestOcrService::stopsWhenNobodyWaits() {
    std::stop_source gone;
    const auto reading = recognizer_.recognize(longPage(8), gone.get_token());
    // Asked to stop right after the request, before anything waits for the result. The request
    // still ends normally, with no lines instead of an exception.
    gone.request_stop();
    QVERIFY(resultOf(reading).lines.isEmpty());
}

void TestOcrService::keepsTheWindowAlive() {
    QElapsedTimer since, reading;
    since.start();
    reading.start();
    qint64 longest = 0;
    QTimer frames;
    // Each tick measures the time since the last one and keeps the longest. Whatever blocks this
    // thread delays the ticks and shows up as a gap.
    connect(&frames, &QTimer::timeout, this, [&] { longest = std::max(longest, since.restart()); });
    frames.start(10);
    read(bytesOf(folder_ + "/photo.jpg"));
    // Compared with the duration of the reading itself, so that slow machines pass, too: if it
    // takes 3000 milliseconds, no gap may reach 1500.
    QVERIFY2(longest < reading.elapsed() / 2, qPrintable(QString::number(longest)));
}

// Provides the main function with an application object, which drawing text with fonts needs. The
// moc output is included below because the class with Q_OBJECT is defined in a source file and not
// in a header.
QTEST_MAIN(TestOcrService)
#include "test_ocr_service.moc"
