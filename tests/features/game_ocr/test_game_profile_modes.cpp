#include "core/message.h"
#include "core/waiting.h"
#include "features/assistant/ready_to_ask.h"
#include "features/game_ocr/profiles/game_profile_controller.h"
#include "features/game_ocr/profiles/game_profile_lines.h"
#include "features/game_ocr/words/game_vocabulary_controller.h"
#include "full_disk.h"
#include "game/text_box.h"
#include "host/screen/ocr_result.h"
#include <QDirIterator>

using namespace std::chrono_literals;
using namespace GameRegionAiMode;

/// Game profiles with a fake host, whose regions contain the texts of the test, and an emulated
/// language model.
class TestGameProfileModes : public QObject {
    Q_OBJECT
private slots:
    void init();
    void continuesWhenOneRegionFails();
    void keepsReliableText();
    void keepsLinesOfQuickPlayers_data();
    void keepsLinesOfQuickPlayers();
    void looksUpWholeScene();
    void findsNoWordsAcrossRegions();
    void waitsForLineOfNextSpeaker_data();
    void waitsForLineOfNextSpeaker();
    void translatesCompleteLine_data();
    void translatesCompleteLine();
    void translatesLineOfMinimizedGame();
    void translatesNoSilence();
    void translatesImprovedLine_data();
    void translatesImprovedLine();
    void followsFilledPage();
    void keepsLineWhileItIsHidden();
    void joinsLineThatPausesWhileItAppears_data();
    void joinsLineThatPausesWhileItAppears();
    void keepsLineWhenSpeakerGoesOn_data();
    void keepsLineWhenSpeakerGoesOn();
    void keepsLineOfMinimizedGame();
    void keepsLineAfterSilence();
    void keepsLineBelowLog();
    void keepsLinesOfSpeakersBelowLog();
    void keepsLineThatWasReadInPieces();
    void keepsLineBelowMenu();
    void keepsSameAnswerOfNextSpeaker();
    void namesSpeakerOfFirstLine();
    void leavesFadingLineToItsSpeaker();
    void findsNameBesideLine_data();
    void findsNameBesideLine();
    void keepsLineBelowOtherTexts();
    void keepsAnswerInSameWords_data();
    void keepsAnswerInSameWords();
    void rereadsLineInItsPlace();
    void keepsLineBesideBlinkingIcon();
    void keepsHistoryUnderPointer();
    void clearsTextOfOtherGame();
    void keepsTextWhenPictureIsTooLarge();
    void readsOnWithDamagedHistory();
    void forgetsPastFailures();
    void staysSelectedWhileSignedOut();
    void sendsEachLineOnce_data();
    void sendsEachLineOnce();
    void sendsReturningNameOnce();
    void readsWhatIsShownNow_data();
    void readsWhatIsShownNow();
    void showsWholeSceneThatIsReadOnce();
    void rereadsLineOfItsSpeaker_data();
    void rereadsLineOfItsSpeaker();
    void recognizesWhileRequestIsPending();
    void sendsTextBeforeScenery();
    void showsOnlyWhatStands();
    void lateRecognitionKeepsReply();
    void lateReplyKeepsNewerText();
    void lateReplyKeepsCorrection_data();
    void lateReplyKeepsCorrection();
    void rejectedKeyStopsOnlyAutomaticRequests();
    void waitsWhileProviderRefusesTooMany();
    void respectsProviderOfRegion();

private:
    GameProfileController &profiles() {
        return learner_->app->session->service<GameProfileController>();
    }
    QString sourceText() {
        return learner_->app->session->service<GameVocabularyController>().state().sourceText;
    }
    QString textOf(int region) { return profiles().state().results.value(region).text; }
    size_t questions() const { return server_->requests("POST", "/openai/v1/responses").size(); }
    /// How often the image of a line was sent.
    auto sent(const QString &line) const {
        const std::string image = pngOf(textBox(line)).toBase64().toStdString();
        return std::ranges::count_if(
            server_->requests("POST", "/openai/v1/responses"), [&](const dev::Request &request) {
                return request.body.find(image) != std::string::npos;
            });
    }
    void setKey(const QString &key) {
        resultOf(learner_->app->session->service<ByokKeyStorage>().write(AiProvider::openai, key));
    }
    void play(const QList<Value> &modes, const QList<QRectF> &places = {});
    QVariant capture(const QVariantMap &arguments);
    QVariant read(const QByteArray &file) {
        const auto [line, text] = read_.value(file);
        return toMessage(text == "?"
                ? GameProfileRecognition{.status = "error", .code = "ocr_timeout"}
                : GameProfileRecognition{.status = "ok",
                      .text = text,
                      .code = "recognized",
                      .rows = rowsIn(line, text),
                      .isSure = !unsure_.contains(text)});
    }

    Task<QVariant> readAfter(Task<QVariant> loading, QByteArray file) {
        co_await loading;
        co_return read(file);
    }

    QVariantMap told_;  // the latest profile state sent to the host
    std::unique_ptr<DevServer> server_;
    std::unique_ptr<Learner> learner_;
    bool isOpen_ = true;            // the game
    QMap<QString, QString> lines_;  // text by region. "~" stands for the blinking icon
    // the line and its recognized text by image. "?" can't be recognized
    QHash<QByteArray, std::pair<QString, QString>> read_;
    QSet<QString> unsure_;
    QHash<QString, QString> misread_;  // by line
};

QVariant TestGameProfileModes::capture(const QVariantMap &arguments) {
    QList<GameProfileFrame> frames;
    const auto regions = fromMessage<QList<GameProfileRegion>>(arguments["regions"]);
    for (const GameProfileRegion &region : *regions) {
        const QString line = lines_[region.id];
        const QByteArray file = pngOf(textBox(line));
        read_[file] = {line, misread_.value(line, lettersOfBox(line))};
        frames += {region.id, line};
        if (arguments["previousKeys"].toMap()[region.id] != line) frames.last().bytes = file;
    }
    return toMessage(frames);
}

void TestGameProfileModes::init() {
    learner_.reset();
    isOpen_ = true;
    lines_.clear();
    server_ = std::make_unique<DevServer>(dev::Options{.gameText = gameLine});
    server_->addAccount("a@b.c", "kotoba42");
    learner_ = std::make_unique<Learner>(*server_);
    HostChannels &host = *learner_->app->platform.host;
    host.registerMethod("quelta/game-ocr", "listProfileTargets", [this](auto) {
        QList<GameProfileTarget> windows;
        if (isOpen_) windows += {"window:1", "window", "game", "Game", "Game"};
        return toMessage(windows);
    });
    host.registerMethod("quelta/game-ocr", "captureProfileRegions",
        [this](const QVariantMap &arguments) { return capture(arguments); });
    host.registerMethod("quelta/game-ocr", "recognizeProfileImage",
        [this](const QVariantMap &arguments) { return read(arguments["bytes"].toByteArray()); });
    host.registerMethod("quelta/game-ocr", "configureProfileCapture",
        [this](const QVariantMap &flags) { return told_ = flags; });
    host.registerMethod("quelta/game-ocr", "resetSession", [this](auto) { return told_ = {}; });
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    readyToAsk(*learner_);
}

/// Starts reading a game with regions "0", "1" and so on, in these modes and places.
void TestGameProfileModes::play(const QList<Value> &modes, const QList<QRectF> &places) {
    CaptureProfile profile{.name = "Game", .target = {"", "window", "game", "Game", "Game"}};
    for (const Value mode : modes) {
        const qsizetype number = profile.regions.size();
        const QRectF place = places.value(number, {0, 0, 1, 1});
        profile.regions += {.id = QString::number(number),
            .x = place.x(),
            .y = place.y(),
            .width = place.width(),
            .height = place.height(),
            .label = wireName(mode),
            .aiMode = mode,
            .aiProvider = "openai"};
    }
    QVERIFY(waitUntil([&] { return !profiles().state().loading; }));
    QCOMPARE(resultOf(profiles().save(profile)), "");
    QVERIFY(waitUntil([&] { return profiles().isActive() && !profiles().state().loading; }));
    profiles().start();
}

void TestGameProfileModes::continuesWhenOneRegionFails() {
    lines_ = {{"0", "?"}, {"1", "二つ目の台詞です。"}};
    play({LocalOnly, LocalOnly});
    QTRY_COMPARE(textOf(1), "二つ目の台詞です。");
    QCOMPARE(profiles().state().code, "ocr_timeout");
    lines_["0"] = "一つ目の台詞です。";
    QTRY_COMPARE(textOf(0), "一つ目の台詞です。");
    QTRY_COMPARE(profiles().state().code, "");
    lines_.clear();
    QTRY_VERIFY(textOf(0).isEmpty() && textOf(1).isEmpty());
    QCOMPARE(profiles().state().results.size(), 2);  // constant, so that the layout doesn't jump
}

void TestGameProfileModes::keepsReliableText() {
    unsure_ = {"弟と海で泳ぎばました。", "姉と山に登りばました。"};
    misread_ = {{"弟と海で泳ぎました。~", "弟と海で泳ぎばました。"},
        {"姉と山に登りました。", "姉と山に登りばました。"}};
    lines_["0"] = "弟と海で泳ぎました。";
    play({LocalOnly});
    QTRY_COMPARE(textOf(0), "弟と海で泳ぎました。");
    lines_["0"] += '~';
    QTest::qWait(2500);
    QCOMPARE(textOf(0), "弟と海で泳ぎました。");
    lines_["0"] = "姉と山に登りました。";
    QTRY_COMPARE(textOf(0), "姉と山に登りばました。");
    lines_["0"] += '~';
    QTRY_COMPARE(textOf(0), "姉と山に登りました。");
}

void TestGameProfileModes::keepsLinesOfQuickPlayers_data() {
    QTest::addColumn<int>("captures");  // of each line
    QTest::addColumn<QStringList>("lines");
    QTest::newRow("one after another")
        << 4
        << QStringList{"カズキ：……。", "カズキ：うん？", "カズキ：行く。", "カズキ：行くよ。", "え",
               "終わり。"};
    QTest::newRow("while the recognition loads")
        << 3 << QStringList{"", "行くよ。", "待って。", "行くよ。", "終わり。"};
    QTest::newRow("after an empty box")
        << 3
        << QStringList{"", "うん？", "", "行く。", "", "待って。", "", "行くよ。", "", "終わり。"};
    QTest::newRow("after the first quotation mark")
        << 3
        << QStringList{"「", "「うん？」", "「", "「行く。」", "「", "「待って。」", "「",
               "「行くよ。」", "「", "「終わり。」"};
}

/// Each line stands for less than the time between two captures.
void TestGameProfileModes::keepsLinesOfQuickPlayers() {
    QFETCH(const int, captures);
    QFETCH(QStringList, lines);
    lines_["0"] = lines[0];
    play({LocalOnly});
    int captured = 0;  // not the time, since the machine may be busy
    Promise<QVariant> loaded;
    if (QTest::currentDataTag() == QString("while the recognition loads")) {
        HostChannels &host = *learner_->app->platform.host;
        host.registerMethod("quelta/game-ocr", "prepare", [&](auto) { return loaded.wait(); });
        host.registerMethod(
            "quelta/game-ocr", "recognizeProfileImage", [&](const QVariantMap &arguments) {
                return readAfter(loaded.wait(), arguments["bytes"].toByteArray());
            });
    }
    learner_->app->platform.host->registerMethod(
        "quelta/game-ocr", "captureProfileRegions", [&](const QVariantMap &arguments) {
            lines_["0"] = lines[std::min<qsizetype>(++captured / captures, lines.size() - 1)];
            if (captured == captures * lines.size()) loaded.set({});
            return capture(arguments);
        });
    QTRY_COMPARE(textOf(0), lines.last());
    for (const char *silence : {"", "「"}) lines.removeAll(silence);
    QStringList texts;
    for (const OcrObservation &line : profiles().history().observations) texts += line.text;
    QCOMPARE(texts.join('/'), lines.join('/'));
}

/// A short name needs a second recognition, but belongs to the line.
void TestGameProfileModes::looksUpWholeScene() {
    play({LocalOnly, LocalOnly});
    for (const char *speaker : {"勇者", "姫"}) {
        const QString before = sourceText(), line = speaker + QString("の一つ目の台詞です。");
        lines_ = {{"0", speaker}, {"1", line}};
        QTRY_VERIFY(sourceText() != before);
        QCOMPARE(sourceText(), speaker + ('\n' + line));
    }
}

/// Only in a single region, a word may go on in the next row.
void TestGameProfileModes::findsNoWordsAcrossRegions() {
    const auto &words = learner_->app->session->service<GameVocabularyController>().state();
    lines_ = {{"0", "騎士よ、この城を守るのは大"}, {"1", "人です、陛下。"}};
    play({LocalOnly, LocalOnly}, {{0, 0, 1, 0.2}, {0, 0.8, 1, 0.2}});
    QTRY_COMPARE(words.phase, "ready");
    QVERIFY(!words.rows.isEmpty());
    QVERIFY(std::ranges::find(words.rows, "大人", &GameVocabularyRow::term) == words.rows.end());
}

void TestGameProfileModes::waitsForLineOfNextSpeaker_data() {
    QTest::addColumn<QStringList>("pieces");  // at each capture
    QTest::newRow("a cry") << QStringList{"ぎ", "ぎゃ", "ぎゃっ", "ぎゃっ!"};
    QTest::newRow("an answer") << QStringList{"そ", "そう", "そうだ", "そうだね。"};
    QTest::newRow("after the name") << QStringList{"", "", "え", "ええ、", "ええ、いいよ。"};
}

/// Neither the line before nor the bare name is the new speaker's.
void TestGameProfileModes::waitsForLineOfNextSpeaker() {
    QFETCH(QStringList, pieces);
    auto &words = learner_->app->session->service<GameVocabularyController>();
    words.translation().setOn(true);
    const QString before = "落ち着いて。", line = pieces.last();
    lines_ = {{"0", "ボブ"}, {"1", before}};
    play({LocalOnly, LocalOnly});
    QTRY_COMPARE(words.translation().status(), "ready");
    QStringList shown;
    connect(&words, &ViewModel::changed, &profiles(), [&] { shown += sourceText(); });
    learner_->app->platform.host->registerMethod(
        "quelta/game-ocr", "captureProfileRegions", [&](const QVariantMap &arguments) {
            lines_ = {{"0", "アリス"}, {"1", pieces.size() > 1 ? pieces.takeFirst() : line}};
            return capture(arguments);
        });
    QTRY_COMPARE(sourceText(), "アリス\n" + line);
    QTRY_COMPARE(words.translation().status(), "ready");
    QVERIFY2(!shown.contains("アリス\n" + before), qPrintable(shown.join('/')));
    QCOMPARE(questions(), 2u);
    QStringList texts;
    for (const OcrObservation &each : profiles().history().observations) texts += each.text;
    QCOMPARE(texts, (QStringList{"ボブ", before, "アリス", line}));
}

void TestGameProfileModes::translatesCompleteLine_data() {
    QTest::addColumn<QStringList>("readings");
    const QString line = "約束の時間まで、あと少し。";
    QTest::newRow("letter by letter") << QStringList{"約束の時間", "約束の時間まで、あと", line};
    QTest::newRow("misread at first") << QStringList{"約束の時問まで、あと少し。", line};
}

void TestGameProfileModes::translatesCompleteLine() {
    QFETCH(QStringList, readings);
    auto &words = learner_->app->session->service<GameVocabularyController>();
    words.translation().setOn(true);
    lines_["0"] = readings.takeFirst();
    QObject player;
    connect(&words, &ViewModel::changed, &player, [&] {
        if (!readings.isEmpty() && sourceText() == lines_["0"]) lines_["0"] = readings.takeFirst();
    });
    play({LocalOnly});
    QTRY_COMPARE(words.translation().status(), "ready");
    QCOMPARE(sourceText(), "約束の時間まで、あと少し。");
    QCOMPARE(questions(), 1u);
}

void TestGameProfileModes::translatesLineOfMinimizedGame() {
    auto &words = learner_->app->session->service<GameVocabularyController>();
    words.translation().setOn(true);
    lines_["0"] = "約束の時間まで、あと少し。";
    QObject player;
    connect(&words, &ViewModel::changed, &player, [&] { isOpen_ = sourceText().isEmpty(); });
    play({LocalOnly});
    QTRY_COMPARE(profiles().state().code, "targetMissing");
    QTRY_COMPARE(words.translation().status(), "ready");
}

/// The name alone isn't worth a request.
void TestGameProfileModes::translatesNoSilence() {
    auto &words = learner_->app->session->service<GameVocabularyController>();
    words.translation().setOn(true);
    lines_ = {{"0", "美咲"}, {"1", "約束の時間だ。"}};
    play({LocalOnly, LocalOnly}, {{0.1, 0.64, 0.2, 0.07}, {0.1, 0.72, 0.8, 0.2}});
    QTRY_COMPARE(words.translation().status(), "ready");
    for (const char *speaker : {"美咲", "健太"}) {
        lines_ = {{"0", speaker}, {"1", "……。"}};
        QTest::qWait(4000);
    }
    QCOMPARE(questions(), 1u);
    lines_["1"] = "行こう。";
    QTRY_COMPARE(sourceText(), "健太\n行こう。");
    QTRY_COMPARE(questions(), 2u);
}

void TestGameProfileModes::translatesImprovedLine_data() {
    QTest::addColumn<QStringList>("readings");
    QTest::newRow("misread") << QStringList{"約朿の時間まて、あと少し。"};
    QTest::newRow("before its end")
        << QStringList{"約束の時間まで、あと少し", "約束の時間まで、あと少し。~"};
}

/// Not what this device has read before.
void TestGameProfileModes::translatesImprovedLine() {
    QFETCH(QStringList, readings);
    server_->injectFault({.path = "/openai/v1/responses", .delay = 1500ms});
    auto &words = learner_->app->session->service<GameVocabularyController>();
    words.translation().setOn(true);
    lines_["0"] = readings[0];
    play({AssistNew});
    QTRY_VERIFY(!sourceText().isEmpty());
    lines_["0"] = readings.last();
    QTRY_VERIFY(!profiles().state().isAsking && profiles().state().completed == 1);
    QTRY_COMPARE(words.translation().status(), "ready");
    QVERIFY(words.translation().text().contains("約束の時間まで"));
    QCOMPARE(questions(), 2u);  // the image and its text
}

/// Visual novels may add each sentence below the others.
void TestGameProfileModes::followsFilledPage() {
    const QStringList sentences{"私がこの村に来たのは、十年ぶりのことだった。",
        "駅前には誰もいない。", "「おかえり、健太」", "振り返ると、美咲が立っていた。"};
    auto &words = learner_->app->session->service<GameVocabularyController>();
    words.translation().setOn(true);
    lines_.clear();
    play({LocalOnly});
    for (const QString &sentence : sentences) {
        lines_["0"] = (lines_["0"] + '\n' + sentence).trimmed();
        QTRY_COMPARE(sourceText(), sentence);
        QTRY_COMPARE(words.translation().status(), "ready");
        QTest::qWait(1000);  // until it counts as complete
    }
    lines_["0"] = "";
    QTest::qWait(1500);
    lines_["0"] = sentences.join('\n');  // was hidden
    QTest::qWait(1500);
    QStringList texts;
    for (const OcrObservation &line : profiles().history().observations) texts += line.text;
    QCOMPARE(texts.join('/'), sentences.join('/'));
    QCOMPARE(sourceText(), sentences.last());
    QCOMPARE(questions(), 4u);

    lines_["0"] = "セーブする";  // a menu, but the place of the lines isn't known yet
    QTRY_COMPARE(sourceText(), "セーブする");
    lines_["0"] = sentences.join('\n');
    QTRY_COMPARE(sourceText(), sentences.last());
    QCOMPARE(profiles().history().observations.size(), sentences.size() + 1);
}

/// The line goes on meanwhile. At first, the window is empty again.
void TestGameProfileModes::keepsLineOfMinimizedGame() {
    const QString before = "雨が降りはじめた。", line = "しまった、洗濯物を干したままだ。";
    lines_["1"] = before;
    play({LocalOnly, LocalOnly});
    QTRY_COMPARE(textOf(1), before);
    HostChannels &host = *learner_->app->platform.host;
    host.registerMethod(
        "quelta/game-ocr", "captureProfileRegions", [&](const QVariantMap &arguments) {
            lines_ = {{"0", "森"}, {"1", "しまった"}};
            isOpen_ = false;  // before the name can be seen again
            return capture(arguments);
        });
    QTRY_COMPARE(profiles().state().code, "targetMissing");
    host.registerMethod("quelta/game-ocr", "captureProfileRegions",
        [this](const QVariantMap &arguments) { return capture(arguments); });
    lines_.clear();
    isOpen_ = true;
    QTRY_VERIFY(textOf(1).isEmpty());
    lines_ = {{"0", "森"}, {"1", line}};
    QTRY_COMPARE(textOf(1), line);
    QStringList texts;
    for (const OcrObservation &each : profiles().history().observations) texts += each.text;
    QCOMPARE(texts.join('/'), QStringList({before, "森", line}).join('/'));
}

/// Players hide the text to see the picture behind it. A name belongs to each line, though.
void TestGameProfileModes::keepsLineWhileItIsHidden() {
    lines_ = {{"0", "武器屋の主人"}, {"1", "一つ目の台詞です。"}};
    play({LocalOnly, LocalOnly});
    const auto show = [&](const QString &speaker, const QString &line) {
        lines_ = {{"0", speaker}, {"1", line}};
        QTRY_VERIFY(textOf(0) == speaker && textOf(1) == line);
    };
    for (const char *line : {"一つ目の台詞です。", "次の台詞"}) {
        show("武器屋の主人", line);
        show("", "");
        QTest::qWait(3500);
        show("武器屋の主人", line);
        show("", "誰もいない。");
    }
    QStringList texts;
    for (const OcrObservation &line : profiles().history().observations) texts += line.text;
    QCOMPARE(texts,
        (QStringList{"武器屋の主人", "一つ目の台詞です。", "誰もいない。", "武器屋の主人",
            "次の台詞", "誰もいない。"}));
}

void TestGameProfileModes::joinsLineThatPausesWhileItAppears_data() {
    QTest::addColumn<QStringList>("pieces");
    QTest::newRow("longer and longer") << QStringList{"「俺……"};
    QTest::newRow("once without its last letters") << QStringList{"「俺……お前に、", "「俺……"};
}

void TestGameProfileModes::joinsLineThatPausesWhileItAppears() {
    QFETCH(const QStringList, pieces);
    play({LocalOnly});
    const QString before = "「もう行くの？」", line = "「俺……お前に、言いたいことがある。」";
    for (const QString &text : QStringList{before} + pieces + QStringList{line}) {
        lines_["0"] = text;
        QTRY_COMPARE(textOf(0), text);
        QTest::qWait(1500);
        if (text == line) break;
        lines_["0"] = text.chopped(2);  // the last letters fade or blink
        QTest::qWait(400);
    }
    QStringList texts;
    for (const OcrObservation &each : profiles().history().observations) texts += each.text;
    QCOMPARE(texts.join('/'), before + '/' + line);
}

void TestGameProfileModes::keepsLineWhenSpeakerGoesOn_data() {
    QTest::addColumn<QString>("line");
    QTest::newRow("sentence") << "じいさん「あしを くじいてしまってのう。";
    QTest::newRow("pause") << "じいさん「あいたた…";
    QTest::newRow("without a mark") << "じいさん「あしを くじいてしもうた";
    QTest::newRow("a word") << "じいさん「なんと";
}

/// Old games never close their quotation marks. The next line is first seen when only its speaker
/// stands there.
void TestGameProfileModes::keepsLineWhenSpeakerGoesOn() {
    QFETCH(const QString, line);
    const QString next = "じいさん「てを かしてくれんか。";
    play({LocalOnly});
    for (const QString &text : {line, next}) {
        lines_["0"] = "じいさん「";
        QTest::qWait(1500);
        lines_["0"] = text;
        QTRY_COMPARE(textOf(0), text);
        QTest::qWait(500);
    }
    QStringList texts;
    for (const OcrObservation &each : profiles().history().observations) texts += each.text;
    QCOMPARE(texts.join('/'), line + '/' + next);
}

/// Dots are too small to be recognized.
void TestGameProfileModes::keepsLineAfterSilence() {
    misread_ = {{"……。", ""}};
    play({LocalOnly});
    for (const QString line : {"もういい。", "……。", "もういい。"}) {
        lines_["0"] = line;
        QTRY_COMPARE(textOf(0), misread_.value(line, line));
    }
    QCOMPARE(profiles().history().observations.size(), 2);
}

/// Players look up what was said before.
void TestGameProfileModes::keepsLineBelowLog() {
    const QString village = "この村は静かだ。", nobody = "誰もいないのか？";
    play({LocalOnly});
    for (const QString &line : {village, nobody, village + '\n' + nobody, nobody}) {
        lines_["0"] = line;
        QTRY_COMPARE(textOf(0), line.contains('\n') ? "" : line);
    }
    QCOMPARE(profiles().history().observations.size(), 2);
}

/// It has their names beside the region.
void TestGameProfileModes::keepsLinesOfSpeakersBelowLog() {
    const QString village = "この村は静かだ。", nobody = "誰もいないのか？";
    play({LocalOnly, LocalOnly}, {{0.1, 0.64, 0.2, 0.07}, {0.1, 0.72, 0.8, 0.2}});
    for (const auto &[speaker, line] :
        std::initializer_list<std::pair<QString, QString>>{
            {"美咲", village}, {"健太", nobody}, {"", village + '\n' + nobody}, {"健太", nobody}}) {
        lines_ = {{"0", speaker}, {"1", line}};
        QTRY_COMPARE(textOf(1), line.contains('\n') ? "" : line);
    }
    QCOMPARE(profiles().history().observations.size(), 4);
}

/// Its sentences came one by one, and the next time all at once. That is no log.
void TestGameProfileModes::keepsLineThatWasReadInPieces() {
    const QString joke = "冗談だよ。", map = "地図を見ただけ。";
    play({LocalOnly});
    for (const auto &[shown, read] :
        std::initializer_list<std::pair<QString, QString>>{{joke, joke}, {joke + map, map},
            {"そうか。", "そうか。"}, {"行くよ。", "行くよ。"}, {"待って。", "待って。"},
            {"早く。", "早く。"}, {"はい。", "はい。"}, {joke + map, joke + map}}) {
        lines_["0"] = shown;
        QTRY_COMPARE(textOf(0), read);
        if (shown == joke) QTest::qWait(1000);
    }
}

void TestGameProfileModes::keepsLineBelowMenu() {
    play({LocalOnly, LocalOnly}, {{0.1, 0.64, 0.2, 0.07}, {0.1, 0.72, 0.8, 0.2}});
    for (const auto &[speaker, line] :
        std::initializer_list<std::pair<QString, QString>>{{"美咲", "健太。"}, {"美咲", "待って。"},
            {"健太", "何？"}, {"#空き", "#上書きする"}, {"健太", "何？"}, {"美咲", "待って。"}}) {
        lines_ = {{"0", speaker}, {"1", line}};
        QTRY_VERIFY(textOf(0) == lettersOfBox(speaker) && textOf(1) == lettersOfBox(line));
    }
    QStringList texts;
    for (const OcrObservation &line : profiles().history().observations) texts += line.text;
    QCOMPARE(texts.join(' '), "美咲 健太。 待って。 健太 何？ 美咲 待って。");
}

void TestGameProfileModes::keepsSameAnswerOfNextSpeaker() {
    play({LocalOnly, LocalOnly, LocalOnly});
    for (const auto &[time, speaker] :
        std::initializer_list<std::pair<QString, QString>>{{"10:30", "美咲"}, {"10:30", "健太"},
            {"10:30", "??\?"}, {"10:30", "兵士１"}, {"10:30", "兵士２"}, {"10:31", "兵士２"}}) {
        lines_ = {{"0", time}, {"1", speaker}, {"2", "うん。"}};
        QTRY_VERIFY(textOf(0) == time && textOf(1) == speaker && textOf(2) == "うん。");
    }
    QStringList texts;
    for (const OcrObservation &line : profiles().history().observations) texts += line.text;
    QCOMPARE(texts.join(' '),
        "10:30 美咲 うん。 健太 うん。 ??\? うん。 兵士１ うん。 兵士２ うん。 10:31");
}

/// A name is so short that it is only sure at the second look, unlike the line below.
void TestGameProfileModes::namesSpeakerOfFirstLine() {
    lines_ = {{"0", "美咲"}, {"1", "明日、海へ行こうか。"}};
    play({LocalOnly, LocalOnly});
    QTRY_VERIFY(textOf(0) == "美咲" && textOf(1) == "明日、海へ行こうか。");
    QCOMPARE(profiles().history().observations.value(0).text, "美咲");
}

/// The name changes at once, while the text is still fading.
void TestGameProfileModes::leavesFadingLineToItsSpeaker() {
    lines_.clear();
    play({LocalOnly, LocalOnly});
    QStringList said;
    for (const auto &[speaker, line] : std::initializer_list<std::pair<QString, QString>>{
             {"美咲", "明日、海へ行こうか。"}, {"健太", "それもいいね。"},
             {"美咲", "何時に出かける？"}, {"健太", "朝の九時にしよう。"}, {"美咲", "楽しみだな。"},
             {"健太", "早く寝るんだよ。"}}) {
        lines_["0"] = speaker;
        QTest::qWait(200);
        lines_["1"] = line;
        QTRY_VERIFY(textOf(0) == speaker && textOf(1) == line);
        said += {speaker, line};
    }
    QStringList texts;
    for (const OcrObservation &line : profiles().history().observations) texts += line.text;
    QCOMPARE(texts.join(' '), said.join(' '));
}

void TestGameProfileModes::findsNameBesideLine_data() {
    QTest::addColumn<QRectF>("line");
    QTest::addColumn<QRectF>("name");
    QTest::newRow("on the left") << QRectF(0.24, 0.05, 0.73, 0.22) << QRectF(0.04, 0.1, 0.19, 0.12);
    QTest::newRow("below") << QRectF(0.04, 0.05, 0.93, 0.22) << QRectF(0.05, 0.28, 0.3, 0.08);
}

void TestGameProfileModes::findsNameBesideLine() {
    QFETCH(const QRectF, line);
    QFETCH(const QRectF, name);
    play({LocalOnly, LocalOnly}, {line, name});
    for (const char *speaker : {"村長", "魔女", "勇者"}) {
        lines_ = {{"0", "うん。"}, {"1", speaker}};
        QTRY_VERIFY(textOf(0) == "うん。" && textOf(1) == speaker);
    }
    QStringList texts;
    for (const OcrObservation &each : profiles().history().observations) texts += each.text;
    QCOMPARE(texts.join(' '), "村長 うん。 魔女 うん。 勇者 うん。");
}

/// Only a name tells that somebody else speaks, not a place, a menu, or what they say.
void TestGameProfileModes::keepsLineBelowOtherTexts() {
    const QList<QRectF> places{{0, 0, 0.3, 0.07}, {0.7, 0.5, 0.2, 0.2}, {0.1, 0.64, 0.2, 0.07},
        {0.1, 0.72, 0.8, 0.2}, {0.1, 0.94, 0.8, 0.05}};
    play(QList<Value>(places.size(), LocalOnly), places);
    for (const QStringList &texts : {QStringList{"港町", "買う\n売る", "店主", "うん", "元気"},
             {"酒場", "買う\n売る", "店主", "うん", "元気"},
             {"酒場", "はい\nいいえ", "店主", "うん", "元気"},
             {"酒場", "はい\nいいえ", "美咲", "うん", "元気"},
             {"酒場", "はい\nいいえ", "美咲", "まさか", "元気"}}) {
        for (int region = 0; region < 5; ++region) lines_[QString::number(region)] = texts[region];
        QTRY_VERIFY(std::ranges::all_of(
            std::views::iota(0, 5), [&](int region) { return textOf(region) == texts[region]; }));
    }
    QStringList texts;
    for (const OcrObservation &each : profiles().history().observations) texts += each.text;
    QCOMPARE(texts.join(' ').replace('\n', '/'),
        "港町 買う/売る 店主 うん 元気 酒場 はい/いいえ 美咲 うん まさか");
}

void TestGameProfileModes::keepsAnswerInSameWords_data() {
    QTest::addColumn<QString>("line");
    QTest::addColumn<QStringList>("answer");  // as it appears
    QTest::newRow("at once") << "待った?" << QStringList{"待った。"};
    QTest::newRow("letter by letter") << "待った?" << QStringList{"待", "待った。"};
    QTest::newRow("after an empty box") << "うん。" << QStringList{"", "うん。"};
    QTest::newRow("and more") << "うん" << QStringList{"うん、そうだね"};
    QTest::newRow("and a letter") << "いい天気" << QStringList{"いい天気ね"};
}

void TestGameProfileModes::keepsAnswerInSameWords() {
    QFETCH(const QString, line);
    QFETCH(const QStringList, answer);
    lines_ = {{"0", "美咲"}, {"1", line}};
    play({LocalOnly, LocalOnly});
    QTRY_COMPARE(textOf(1), line);
    for (const QString &piece : answer) {
        lines_ = {{"0", "健太"}, {"1", piece}};
        QTRY_COMPARE(textOf(0), "健太");
    }
    QTRY_COMPARE(textOf(1), answer.last());
    QStringList texts;
    for (const OcrObservation &each : profiles().history().observations) texts += each.text;
    QCOMPARE(texts, (QStringList{"美咲", line, "健太", answer.last()}));
}

/// The language model's text replaces what this device has misread, also beside a blinking icon.
void TestGameProfileModes::rereadsLineInItsPlace() {
    lines_ = {{"0", "美咲"}, {"1", "負を下ろせ!"}};
    play({LocalOnly, LocalOnly});
    QTRY_COMPARE(textOf(1), "負を下ろせ!");
    lines_["1"] += '~';
    profiles().readNow();
    QTRY_COMPARE(textOf(1), "約束の時間まで、あと少し。");
    QTRY_VERIFY(!profiles().state().isAsking);
    QCOMPARE(profiles().history().observations.size(), 2);
}

/// The icon makes a short line look like another one, just before the next speaker.
void TestGameProfileModes::keepsLineBesideBlinkingIcon() {
    misread_ = {{"きゃっ!~", "さきやゃっ!"}};
    lines_ = {{"0", "アリス"}, {"1", "きゃっ!"}};
    play({LocalOnly, LocalOnly});
    QTRY_COMPARE(textOf(1), "きゃっ!");
    for (int blinks = 0; blinks < 5; ++blinks) {
        lines_["1"] = blinks % 2 ? "きゃっ!" : "きゃっ!~";
        QTest::qWait(1000);
    }
    lines_ = {{"0", "ボブ"}, {"1", "どうしたの、アリス？"}};
    QTRY_COMPARE(sourceText(), "ボブ\nどうしたの、アリス？");
    QStringList texts;
    for (const OcrObservation &line : profiles().history().observations) texts += line.text;
    QCOMPARE(texts.join('/'), "アリス/きゃっ!/ボブ/どうしたの、アリス？");
}

/// A new line would move the others, so that a click hits the wrong one.
void TestGameProfileModes::keepsHistoryUnderPointer() {
    lines_["0"] = "一つ目の台詞です。";
    learner_->app->router.go("/game-ocr");
    play({LocalOnly});
    QTRY_COMPARE(textOf(0), "一つ目の台詞です。");
    const auto rowOf = [](const OcrObservation &line) {
        return "game-profile-history-item-" + line.id;
    };
    const QString first = rowOf(profiles().history().observations[0]);
    learner_->press("game-profile-history-open");
    learner_->press(first);
    const auto placeOf = [&](const QString &row) { return learner_->find(row)->mapToScene({}); };
    const QPointF place = placeOf(first);
    QTest::mouseMove(&learner_->window, (place + QPointF(40, 20)).toPoint());
    lines_["0"] = "次の台詞";
    QTRY_COMPARE(textOf(0), "次の台詞");
    QTest::qWait(500);
    QCOMPARE(placeOf(first), place);
    QTest::mouseMove(&learner_->window, {5, 5});
    QVERIFY(learner_->sees(rowOf(profiles().history().observations[1])));
    QVERIFY(placeOf(first).y() > place.y());
}

void TestGameProfileModes::clearsTextOfOtherGame() {
    lines_["0"] = "一つ目の台詞です。";
    play({LocalOnly});
    QTRY_COMPARE(sourceText(), "一つ目の台詞です。");
    profiles().stop();
    QCOMPARE(sourceText(), "一つ目の台詞です。");
    profiles().select({});
    QCOMPARE(sourceText(), "");
}

void TestGameProfileModes::keepsTextWhenPictureIsTooLarge() {
    lines_["0"] = "一つ目の台詞です。";
    {
        const FullDisk disk(3000);
        play({LocalOnly});
        QTRY_COMPARE(textOf(0), "一つ目の台詞です。");
        QCOMPARE(profiles().state().code, "imageWriteFailed");
        QVERIFY(!profiles().history().observations[0].imageId);
    }
    lines_["0"] = "次の台詞";
    QTRY_COMPARE(textOf(0), "次の台詞");
    QCOMPARE(profiles().state().code, "");
    QVERIFY(profiles().history().observations[1].imageId);
}

void TestGameProfileModes::readsOnWithDamagedHistory() {
    lines_["0"] = "一つ目の台詞です。";
    play({LocalOnly});
    QTRY_COMPARE(textOf(0), "一つ目の台詞です。");
    profiles().stop();
    QDirIterator files(learner_->folder(), {"*.jsonl"}, QDir::Files, QDirIterator::Subdirectories);
    QFile run(files.next());
    QVERIFY(run.open(QIODevice::Append) && run.write("?\n"));
    run.close();
    profiles().select(profiles().state().activeId);
    QTRY_COMPARE(profiles().state().code, "historyCorrupt");
    lines_["0"] = "次の台詞";
    profiles().start();
    QTRY_COMPARE(textOf(0), "次の台詞");
    QCOMPARE(profiles().history().observations.size(), 2);
    profiles().stop();
    learner_->app->router.go("/game-ocr");
    learner_->press("game-profile-history-open");
    learner_->press("game-profile-history-clear");
    learner_->press("game-profile-history-confirm-clear");
    QTRY_VERIFY(profiles().state().code.isEmpty() && !profiles().state().loading);
    profiles().start();
    QTRY_COMPARE(textOf(0), "次の台詞");
}

/// Each is about one request.
void TestGameProfileModes::forgetsPastFailures() {
    lines_["0"] = "一つ目の台詞です。";
    play({LocalOnly});
    QTRY_COMPARE(textOf(0), "一つ目の台詞です。");
    profiles().stop();
    QDirIterator pictures(learner_->folder(), {"*.png"}, QDir::Files, QDirIterator::Subdirectories);
    QVERIFY(QFile::remove(pictures.next()));
    {
        GameProfileLines lines(profiles(), *learner_->app->session);
        lines.readAgain(profiles().history().observations[0].id);
        learner_->press("game-ocr-ai-confirm");
        QTRY_COMPARE(lines.state().code, "imageMissing");
    }
    QCOMPARE(profiles().state().code, "");

    isOpen_ = false;
    profiles().readNow();
    QTRY_COMPARE(profiles().state().code, "targetMissing");
    isOpen_ = true;
    profiles().readNow();
    QTRY_COMPARE(textOf(0), "約束の時間まで、あと少し。");
    QCOMPARE(profiles().state().code, "");
}

/// So that the overlay starts the profile instead of the screen area.
void TestGameProfileModes::staysSelectedWhileSignedOut() {
    lines_["0"] = "一つ目の台詞です。";
    play({LocalOnly});
    QTRY_VERIFY(told_["active"].toBool() && told_["running"].toBool());
    server_->rows("delete from sessions");
    learner_->app->auth.loadSession().detach();
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    QVERIFY(profiles().isActive() && !profiles().state().running);
    QTRY_VERIFY(told_["active"].toBool() && !told_["running"].toBool());
}

void TestGameProfileModes::sendsEachLineOnce_data() {
    QTest::addColumn<Value>("mode");
    QTest::newRow("after this device") << AssistNew;
    QTest::newRow("before this device") << AiFirst;
}

void TestGameProfileModes::sendsEachLineOnce() {
    QFETCH(Value, mode);
    lines_["0"] = "約束の";
    play({mode});
    QTest::qWait(500);
    lines_["0"] = "約朿の時間まで、あと少し。";  // misread, but the language model was right
    QTRY_COMPARE(sourceText(), "約束の時間まで、あと少し。");
    for (int blinks = 0; blinks < 6; ++blinks) {
        lines_["0"] = blinks % 2 ? "約朿の時間まで、あと少し。" : "約朿の時間まで、あと少し。~";
        QTest::qWait(800);
    }
    QCOMPARE(questions(), 1u);
    QCOMPARE(profiles().state().completed, 1);

    lines_["0"] = "";
    QTest::qWait(2000);
    profiles().stop();
    // includes the empty text box, since nothing else can tell that it is empty
    const size_t before = questions();
    lines_["0"] = "約朿の時間まで、あと少し。";
    profiles().start();
    QTRY_COMPARE(profiles().state().results.size(), 1);
    QTRY_COMPARE(sourceText(), "約束の時間まで、あと少し。");
    QTest::qWait(2000);
    QCOMPARE(questions(), before);
}

/// The speakers take turns faster than the language model answers.
void TestGameProfileModes::sendsReturningNameOnce() {
    server_->injectFault({.path = "/openai/v1/responses", .delay = 6s});
    lines_["0"] = "美咲";
    play({AiFirst});
    QTRY_COMPARE(questions(), 1u);
    for (const char *name : {"健太", "美咲"}) {
        lines_["0"] = name;
        QTest::qWait(2000);
    }
    QTRY_COMPARE(profiles().state().completed, 1);
    QTest::qWait(2000);
    QCOMPARE(questions(), 1u);
}

void TestGameProfileModes::readsWhatIsShownNow_data() {
    QTest::addColumn<bool>("isRunning");
    QTest::addColumn<QString>("next");
    QTest::newRow("once, by a quick player") << false << "船は明日の朝に出る。";
    QTest::newRow("while the game is read") << true << "剣を磨いていた。~";
}

/// The whole scene at the time of the click, and nothing twice.
void TestGameProfileModes::readsWhatIsShownNow() {
    QFETCH(bool, isRunning);
    QFETCH(QString, next);
    lines_.clear();
    play({AssistNew, AssistNew});
    QTest::qWait(1000);
    if (!isRunning) profiles().stop();
    server_->injectFault({.path = "/openai/v1/responses", .delay = 2s});
    lines_ = {{"0", "美咲"}, {"1", "剣を磨いていた。"}};
    profiles().readNow();
    QTRY_COMPARE(questions(), 1u);
    lines_["1"] = next;
    QTRY_COMPARE(questions(), 2u);
    QTRY_VERIFY(!profiles().state().isAsking);
    QTest::qWait(2000);
    QCOMPARE(questions(), 2u);
    QCOMPARE(sent("美咲"), 1);
    QCOMPARE(sent("剣を磨いていた。"), 1);
}

/// The line before isn't the new speaker's, nor is the bare name worth a translation.
void TestGameProfileModes::showsWholeSceneThatIsReadOnce() {
    lines_.clear();
    play({LocalOnly, LocalOnly});
    profiles().stop();
    server_->injectFault({.path = "/openai/v1/responses", .delay = 2s});
    auto &words = learner_->app->session->service<GameVocabularyController>();
    words.translation().setOn(true);
    QStringList shown;
    connect(&words, &ViewModel::changed, &profiles(), [&] { shown += sourceText(); });
    lines_ = {{"0", "美咲"}, {"1", "剣を磨いていた。"}};
    profiles().readNow();
    QTRY_COMPARE(words.translation().status(), "ready");
    QVERIFY2(!shown.contains("約束の時間まで、あと少し。"), qPrintable(shown.join('/')));
    QCOMPARE(questions(), 3u);  // two images and their text
}

void TestGameProfileModes::rereadsLineOfItsSpeaker_data() {
    QTest::addColumn<QString>("speaker");
    QTest::addColumn<QString>("shown");
    QTest::newRow("who still speaks") << "美咲" << "美咲\n約束の時間まで、あと少し。";
    QTest::newRow("somebody else") << "健太" << "約束の時間まで、あと少し。";
}

/// Only the line is read again, after the profile was stopped.
void TestGameProfileModes::rereadsLineOfItsSpeaker() {
    QFETCH(const QString, speaker);
    lines_ = {{"0", "美咲"}, {"1", "剣を磨いていた。"}};
    play({LocalOnly, LocalOnly});
    QTRY_COMPARE(sourceText(), "美咲\n剣を磨いていた。");
    profiles().stop();
    lines_ = {{"0", speaker}, {"1", "船は明日の朝に出る。"}};
    profiles().readWithAssistant("1");
    learner_->press("game-ocr-ai-confirm");
    QTRY_COMPARE(textOf(1), "約束の時間まで、あと少し。");
    QTRY_VERIFY(!profiles().state().isAsking);
    QTEST(sourceText(), "shown");
}

void TestGameProfileModes::recognizesWhileRequestIsPending() {
    server_->injectFault({.path = "/openai/v1/responses", .delay = 20s});
    lines_ = {{"0", "一番"}, {"1", "二番"}, {"2", "三番"}, {"3", "四番"}};
    play({AiFirst, AiFirst, AiFirst, LocalOnly});
    QTRY_COMPARE(questions(), 1u);
    QTRY_COMPARE(textOf(1), "二番");  // recognized locally
    QTRY_COMPARE(textOf(0), "一番");  // the wait is limited
    lines_["3"] = "五番目の選択肢";
    QTRY_COMPARE(textOf(3), "五番目の選択肢");
    QTRY_VERIFY(sourceText().contains("五番目の選択肢"));
    QVERIFY(profiles().state().isAsking);
    QCOMPARE(questions(), 1u);
    profiles().stop();
    QVERIFY(!profiles().state().isAsking);
}

void TestGameProfileModes::sendsTextBeforeScenery() {
    server_->injectFault({.path = "/openai/v1/responses", .delay = 8s, .times = 1});
    lines_ = {{"0", "武器屋の主人"}};
    play({AiFirst, AiFirst, AiFirst});
    QTRY_COMPARE(questions(), 1u);
    lines_["1"] = "剣を磨いていた。";  // is gone before it can be sent
    lines_["2"] = "~";                 // no text
    QTest::qWait(1000);
    lines_["1"] = "船は明日の朝に出る。";
    QTRY_COMPARE(questions(), 3u);
    const std::vector<dev::Request> sent = server_->requests("POST", "/openai/v1/responses");
    for (const auto &[number, line] :
        {std::pair(0, "武器屋の主人"), {1, "船は明日の朝に出る。"}, {2, "~"}})
        QVERIFY(
            QByteArray::fromStdString(sent[number].body).contains(pngOf(textBox(line)).toBase64()));
}

/// Each line behind its speaker, however slow the language model is. Nothing is translated before
/// its answer, since that would cost twice, unless the line is gone.
void TestGameProfileModes::showsOnlyWhatStands() {
    server_->injectFault({.path = "/openai/v1/responses", .delay = 30s, .times = 1});
    auto &words = learner_->app->session->service<GameVocabularyController>();
    words.translation().setOn(true);
    QStringList said, shown;
    connect(&words, &ViewModel::changed, &profiles(), [&] {
        if (!shown.endsWith(sourceText())) shown += sourceText();
    });
    play({LocalOnly, AiFirst});
    for (const auto &[speaker, line] :
        std::initializer_list<std::pair<QString, QString>>{{"武器屋の主人", "剣を磨いていた。"},
            {"村の少年", "宿屋はどこですか？"}, {"武器屋の主人", "船は明日の朝に出る。"}}) {
        lines_ = {{"0", speaker}, {"1", line}};
        said += speaker + '\n' + line;
        QTRY_COMPARE(sourceText(), said.last());
        // the image of the first line, and those that are gone
        QTRY_COMPARE(questions(), size_t(said.size()));
        if (said.size() > 1)
            QTRY_VERIFY(words.translation().text().startsWith(said.end()[-2].simplified() + '\n'));
        QTest::qWait(1500);
    }
    shown.removeAll("");
    QCOMPARE(shown, said);
    QCOMPARE(questions(), 3u);
}

static Task<QVariant> readSlowly(QObject &owner, QString line) {
    const bool hasIcon = line.endsWith('~');
    if (hasIcon) co_await pause(owner, 4s);
    co_return toMessage(GameProfileRecognition{
        .status = "ok", .text = hasIcon ? QString() : line, .code = "recognized"});
}

/// This device sees nothing beside the icon, but only says so after the language model's reply.
void TestGameProfileModes::lateRecognitionKeepsReply() {
    server_->injectFault({.path = "/openai/v1/responses", .delay = 2s});
    learner_->app->platform.host->registerMethod("quelta/game-ocr", "recognizeProfileImage",
        [this](const QVariantMap &) { return readSlowly(profiles(), lines_["0"]); });
    lines_["0"] = "約朿の時間まで。";
    play({AiFirst});
    QTRY_COMPARE(questions(), 1u);
    lines_["0"] += '~';
    QTRY_COMPARE(textOf(0), "約束の時間まで、あと少し。");
    QTest::qWait(4000);
    QCOMPARE(textOf(0), "約束の時間まで、あと少し。");
}

void TestGameProfileModes::lateReplyKeepsNewerText() {
    server_->injectFault({.path = "/openai/v1/responses", .delay = 3s, .times = 1});
    lines_ = {{"0", "一つ目の台詞です。"}, {"1", "二つ目の台詞です。"}};
    play({AiFirst, AssistNew});
    QTRY_COMPARE(questions(), 1u);
    server_->injectFault({.path = "/openai/v1/responses", .delay = 30s});
    lines_ = {{"0", "次の台詞"}, {"1", "また別の台詞"}};
    QTRY_COMPARE(profiles().state().completed, 1);
    QTRY_COMPARE(textOf(1), "また別の台詞");
    QTRY_VERIFY(std::ranges::count(
        profiles().history().observations, "約束の時間まで、あと少し。", &OcrObservation::text));
    QVERIFY(!sourceText().contains("約束"));
}

void TestGameProfileModes::lateReplyKeepsCorrection_data() {
    QTest::addColumn<Value>("mode");
    QTest::addColumn<bool>("isLookedUp");
    QTest::newRow("after this device") << AssistNew << true;
    QTest::newRow("before this device") << AiFirst << true;
    QTest::newRow("while the learner looks at the game") << AssistNew << false;
}

void TestGameProfileModes::lateReplyKeepsCorrection() {
    QFETCH(Value, mode);
    QFETCH(bool, isLookedUp);
    server_->injectFault({.path = "/openai/v1/responses", .delay = 9s, .times = 1});
    lines_["0"] = "駅前の喫茶居で待つ。";
    learner_->app->router.go("/game-ocr");
    play({mode});
    QVERIFY(learner_->reads("game-ocr-text-input", "喫茶居"));
    learner_->type("game-ocr-text-input", "駅前の喫茶店で待つ。");
    if (isLookedUp) {
        QTRY_VERIFY(!learner_->find("game-ocr-found-words")->property("empty").toBool());
        learner_->press("game-ocr-text-analyze");
        const QString focused = learner_->window.activeFocusItem()->objectName();
        QVERIFY2(focused.startsWith("game-ocr-word-add"), qPrintable(focused));
        QTRY_COMPARE(sourceText(), "駅前の喫茶店で待つ。");
    } else {
        learner_->pressKey(Qt::Key_Tab);
    }
    QCOMPARE(profiles().state().completed, 0);
    QVERIFY(waitUntil([&] { return profiles().state().completed == 1; }));
    QTest::qWait(1000);  // after the next capture
    QCOMPARE(learner_->textOf("game-ocr-text-input"), "駅前の喫茶店で待つ。");
    lines_["0"] = "次の台詞";
    QTRY_VERIFY(sourceText() != "駅前の喫茶店で待つ。");
}

void TestGameProfileModes::rejectedKeyStopsOnlyAutomaticRequests() {
    setKey("sk-wrong-abcdefgh");
    lines_["0"] = "一つ目の台詞です。";
    play({AiFirst});
    QTRY_COMPARE(profiles().state().code, "authFailed");
    QTRY_COMPARE(textOf(0), "一つ目の台詞です。");  // recognized locally instead
    lines_["0"] = "次の台詞";
    QTRY_COMPARE(textOf(0), "次の台詞");
    QTest::qWait(2000);
    QCOMPARE(questions(), 1u);
    profiles().readNow();
    QTRY_COMPARE(questions(), 2u);
    setKey("sk-abcdefgh1234");
    lines_["0"] = "最後の台詞ですよ。";
    QTRY_COMPARE(textOf(0), "約束の時間まで、あと少し。");
    QCOMPARE(profiles().state().code, "");
}

void TestGameProfileModes::waitsWhileProviderRefusesTooMany() {
    server_->injectFault(
        {.path = "/openai/v1/responses", .status = 429, .retryAfter = 4, .times = 1});
    learner_->app->session->service<GameVocabularyController>().assistant().setOn(true);
    lines_["0"] = "一つ目の台詞です。";
    play({LocalOnly});
    QTRY_COMPARE(profiles().state().code, "paused");
    lines_["0"] = "次の台詞";
    QTRY_COMPARE(textOf(0), "次の台詞");  // recognized locally meanwhile
    QCOMPARE(questions(), 1u);
    QTRY_COMPARE(textOf(0), "約束の時間まで、あと少し。");
    QCOMPARE(profiles().state().code, "");
    QVERIFY(profiles().state().running);
}

void TestGameProfileModes::respectsProviderOfRegion() {
    readyToAsk(*learner_, AiProvider::claude);
    lines_["0"] = "一つ目の台詞です。";
    play({AiFirst});
    QTRY_COMPARE(textOf(0), "一つ目の台詞です。");
    QCOMPARE(profiles().state().code, "aiUnavailable");
    QTest::qWait(1500);
    QCOMPARE(server_->requests("POST", "/claude/v1/messages").size() + questions(), 0u);
}

QTEST_MAIN(TestGameProfileModes)
#include "test_game_profile_modes.moc"
