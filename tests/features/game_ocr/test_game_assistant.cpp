#include "core/message.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/ai/keys/byok_key_storage.h"
#include "features/game_ocr/assistant/game_ai_ocr.h"
#include "features/game_ocr/assistant/game_translation.h"
#include "features/game_ocr/words/game_vocabulary_controller.h"
#include "game/text_box.h"
#include "game_ocr_texts.h"
#include "host/screen/ocr_result.h"
#include "learner.h"
#include "result_of.h"

/// Recognition and translation of game text by the emulated language model.
class TestGameAssistant : public QObject {
    Q_OBJECT
private slots:
    void init();
    void translatesOnlyWhileItIsWanted();
    void translatesCompleteLine();
    void waitsForLineAboveChoices();
    void translatesLinesOfQuickPlayers();
    void sendsNothingAfterKeyIsRefused();
    void keepsSelectedText();
    void asksOnceAboutALine_data();
    void asksOnceAboutALine();
    void readsAPictureOnceItRests();
    void sendsNoLineAgainAfterRestart();
    void goesOnWithTheNextLine_data();
    void goesOnWithTheNextLine();
    void waitsWhileTheProviderRefusesTooMany();
    void leavesToTheHostWhatNeverRests();
    void readsNoLessThanTheHost();
    void followsFilledPage();
    void whatItReadStaysWithItsPicture();
    void readsBetterWhatTheHostReads_data();
    void readsBetterWhatTheHostReads();
    void itsContinuousRecognitionCanBeStopped();
    void tellsWhyItDoesNot_data();
    void tellsWhyItDoesNot();

private:
    Session &session() { return *learner_->app->session; }
    void choose(AiProvider provider, const QString &key) {
        auto &settings = session().service<AiChatSettings>();
        resultOf(settings.provider.set(provider));
        resultOf(settings.enableAi());
        resultOf(settings.acceptModelConsent(settings.selectedModel()));
        resultOf(session().service<ByokKeyStorage>().write(provider, key));
        resultOf(session().service<ByokKeyStorage>().known(provider));
    }
    size_t questions() const { return server_->requests("POST", "/openai/v1/responses").size(); }

    std::unique_ptr<DevServer> server_;
    std::unique_ptr<Learner> learner_;
    int picture_ = 0;  // number of the current image
};

/// A line whose background changes.
static QByteArray pictureOf(int number) {
    QImage picture = textBox("剣を磨いていた。");
    QPainter(&picture).fillRect(0, 80, picture.width(), 80, QColor::fromHsv(number * 20, 255, 255));
    return pngOf(picture);
}

/// What the host recognizes in an image of the text box.
static QVariant recognized(const QString &text) {
    return toMessage(GameProfileRecognition{
        .status = "ok", .text = text, .code = "recognized", .rows = rowsIn(text, text)});
}

void TestGameAssistant::init() {
    learner_.reset();
    server_ = std::make_unique<DevServer>(dev::Options{.gameText = gameLine});
    server_->addAccount("a@b.c", "kotoba42");
    learner_ = std::make_unique<Learner>(*server_);
    HostChannels &host = *learner_->app->platform.host;
    for (const char *way : {"captureImage", "imageForSequence"})
        host.registerMethod("quelta/game-ocr", way, [this](auto) { return pictureOf(picture_); });
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
}

void TestGameAssistant::translatesOnlyWhileItIsWanted() {
    GameTranslation translation(session());
    translation.follow("約束の時間だ。");
    translation.setOn(true);
    QVERIFY(!translation.isOn());  // no API key
    choose(AiProvider::openai, "sk-abcdefgh1234");
    translation.setOn(true);
    QTRY_COMPARE(translation.status(), "ready");
    QVERIFY(translation.text().contains("번역"));
    translation.follow("約束の 時間だ。");
    translation.follow("さあ、出発しよう。");
    QCOMPARE(translation.status(), "loading");
    QTRY_COMPARE(translation.status(), "ready");
    translation.follow("約束の時間だ。");
    QCOMPARE(translation.status(), "ready");  // cached
    QCOMPARE(questions(), 2u);
    choose(AiProvider::claude, "sk-ant-abcdefgh1234");
    QVERIFY(!translation.isOn());  // enabled for another provider
    translation.setOn(true);
    QVERIFY(translation.isOn());
    resultOf(session().service<AiChatSettings>().disableAi());
    QVERIFY(!translation.isOn());
    QCOMPARE(translation.status(), "");
}

void TestGameAssistant::translatesCompleteLine() {
    choose(AiProvider::openai, "sk-abcdefgh1234");
    auto &words = session().service<GameVocabularyController>();
    words.translation().setOn(true);
    const auto tell = [&](const auto &event) {
        learner_->app->platform.host->publish("quelta/game-ocr/events", toEvent(event));
        QTest::qWait(300);
    };
    tell(GameOcrState{.running = true, .textAppearing = true});
    int sequence = 0;
    for (const char *read : {"約束の", "約束の時間まで", "約束の時間まで、あと少し。"})
        tell(GameOcrResult{
            .status = "ok", .text = read, .code = "recognized", .sequence = ++sequence});
    QCOMPARE(words.translation().status(), "loading");
    QCOMPARE(questions(), 0u);
    tell(GameOcrState{.running = true});
    QTRY_COMPARE(words.translation().status(), "ready");
    QCOMPARE(questions(), 1u);
    for (const char *read : {"美咲", "美咲\n剣を磨いていた。"})  // a speaker before the line
        tell(GameOcrResult{
            .status = "ok", .text = read, .code = "recognized", .sequence = ++sequence});
    QTRY_COMPARE(words.translation().status(), "ready");
    QVERIFY(words.translation().text().endsWith("剣を磨いていた。"));
    QCOMPARE(questions(), 2u);
}

void TestGameAssistant::waitsForLineAboveChoices() {
    choose(AiProvider::openai, "sk-abcdefgh1234");
    GameTranslation translation(session());
    translation.setOn(true);
    translation.setTextAppearing(true);
    for (const char *read :
        {"約束の\nはい", "約束の時間まで\nはい", "約束の時間まで、あと少し。\nはい"}) {
        translation.follow(read);
        QTest::qWait(1100);
    }
    QCOMPARE(questions(), 0u);
}

/// Their lines are gone before the language model answers.
void TestGameAssistant::translatesLinesOfQuickPlayers() {
    choose(AiProvider::openai, "sk-abcdefgh1234");
    server_->injectFault({.path = "/openai/v1/responses", .delay = std::chrono::seconds(2)});
    GameTranslation translation(session());
    translation.setOn(true);
    QStringList shown;
    connect(&translation, &GameTranslation::changed, this, [&] {
        // an earlier line is above its translation, so that nobody takes it for the current one's
        const QString line = translation.text().section('\n', 0, 0);
        if (!line.isEmpty() && !shown.contains(line)) shown += line;
    });
    const QStringList lines{"剣を磨いていた。", "宿屋はどこですか？", "船は明日の朝に出る。"};
    for (const QString &line : lines) {
        translation.follow(line);
        QTest::qWait(1500);
    }
    QTRY_COMPARE(shown.size(), 3);
    QCOMPARE(shown.mid(0, 2), lines.mid(0, 2));
    QVERIFY(shown[2].contains("번역"));  // that of the current line stands alone
    QCOMPARE(questions(), 3u);

    translation.follow("剣を磨いていますよ。");
    QTRY_COMPARE(questions(), 4u);
    translation.follow({});  // the learner chooses another game
    translation.follow("さあ、出発しよう。");
    QTRY_COMPARE(translation.status(), "ready");
    QVERIFY(!translation.text().contains("剣"));
}

void TestGameAssistant::sendsNothingAfterKeyIsRefused() {
    choose(AiProvider::openai, "sk-wrong-abcdefgh");
    GameTranslation translation(session());
    translation.setOn(true);
    translation.follow("剣を磨いていた。");
    QTRY_COMPARE(translation.status(), "error");
    translation.follow("宿屋はどこですか？");
    QTest::qWait(500);
    QCOMPARE(translation.status(), "error");
    QCOMPARE(questions(), 1u);
    translation.retry();
    QTRY_COMPARE(questions(), 2u);
}

/// So that it can be copied although the game goes on.
void TestGameAssistant::keepsSelectedText() {
    choose(AiProvider::openai, "sk-abcdefgh1234");
    auto &words = session().service<GameVocabularyController>();
    words.translation().setOn(true);
    words.textFilter().lookUp("剣を磨いていた。");
    learner_->app->router.go("/game-ocr");
    QTRY_COMPARE(words.translation().status(), "ready");
    const QList<QQuickItem *> shown = learner_->find("game-ocr-translation-field")->childItems();
    const auto text = std::ranges::find_if(
        shown, [](const QQuickItem *item) { return item->inherits("QQuickTextEdit"); });
    QVERIFY(text != shown.end());
    QTRY_COMPARE((*text)->property("text").toString(), words.translation().text());
    QMetaObject::invokeMethod(*text, "selectAll");
    words.textFilter().lookUp("宿屋はどこですか？");
    QTRY_COMPARE(words.translation().status(), "ready");
    QCOMPARE((*text)->property("text"), (*text)->property("selectedText"));
    QMetaObject::invokeMethod(*text, "deselect");
    QCOMPARE((*text)->property("text").toString(), words.translation().text());
}

void TestGameAssistant::asksOnceAboutALine_data() {
    QTest::addColumn<QString>("seen");  // every half second
    QTest::addColumn<QString>("asked");
    QTest::newRow("a line that appears")
        << "約束 約束の時間 約束の時間だ。 約束の時間だ。 約束の時間だ。" << "約束の時間だ。";
    QTest::newRow("a sign that blinks")
        << "行くよ。~ 行くよ。~ 行くよ。 行くよ。 行くよ。~ 行くよ。~ 行くよ。 行くよ。"
        << "行くよ。~";
    QTest::newRow("a flat sign")
        << "行くよ。_ 行くよ。_ 行くよ。 行くよ。 行くよ。_ 行くよ。_ 行くよ。"
        << "行くよ。_";
    QTest::newRow("a sign that jumps")
        << "行くよ。~ 行くよ。^ 行くよ。~ 行くよ。^ 行くよ。~ 行くよ。^ 行くよ。~" << "行くよ。^";
    QTest::newRow("short lines") << "はい はい いえ いえ はい はい あっ！ あっ！"
                                 << "はい いえ はい あっ！";
    QTest::newRow("a short line after none") << "~ ~ え？~ え？~" << "~ え？~";
    QTest::newRow("another letter")
        << "行くよ 行くよ 行くね 行くね 行くね 行くね 行くね 行くね" << "行くよ 行くね";
}

void TestGameAssistant::asksOnceAboutALine() {
    QFETCH(QString, seen);
    for (const QSize size : {QSize(1040, 160), QSize(400, 100)}) {
        PictureChangeDetector news;
        QStringList asked;
        for (const QString &said : seen.split(' '))
            if (news.isNew(textBox(said, size))) asked += said;
        QTEST(asked.join(' '), "asked");
    }
}

void TestGameAssistant::readsAPictureOnceItRests() {
    choose(AiProvider::openai, "sk-abcdefgh1234");
    GameAiOcr ocr(session());
    int texts = 0;
    connect(
        &ocr, &GameAiOcr::read, this, [&](const QString &text) { texts += text.contains("約束"); });
    ocr.setOn(true);
    ocr.start();
    QTRY_COMPARE(texts, 1);
    QTest::qWait(1200);
    QCOMPARE(questions(), 1u);
    picture_ = 5;
    QTRY_COMPARE(texts, 2);
    picture_ = 0;
    QTRY_COMPARE(texts, 3);  // known
    server_->injectFault({.path = "/openai/v1/responses", .delay = std::chrono::seconds(5)});
    picture_ = 9;
    QTRY_COMPARE(questions(), 3u);
    for (const int picture : {5, 9}) {  // back before the answer
        picture_ = picture;
        QTest::qWait(1500);
    }
    QTRY_COMPARE(texts, 5);
    QTest::qWait(1200);
    ocr.stop();
    picture_ = 12;
    QTest::qWait(1200);
    QCOMPARE(questions(), 3u);
}

void TestGameAssistant::sendsNoLineAgainAfterRestart() {
    choose(AiProvider::openai, "sk-abcdefgh1234");
    QString line = "行くよ。~";
    learner_->app->platform.host->registerMethod(
        "quelta/game-ocr", "captureImage", [&](auto) { return pngOf(textBox(line)); });
    GameAiOcr ocr(session());
    int texts = 0;
    connect(&ocr, &GameAiOcr::read, this, [&] { ++texts; });
    ocr.setOn(true);
    ocr.start();
    QTRY_COMPARE(texts, 1);
    ocr.stop();
    line.chop(1);  // the icon blinks
    ocr.start();
    QTRY_COMPARE(texts, 2);
    QTest::qWait(1000);
    QCOMPARE(questions(), 1u);
}

void TestGameAssistant::goesOnWithTheNextLine_data() {
    QTest::addColumn<QString>("key");
    QTest::addColumn<int>("status");
    QTest::addColumn<QString>("code");
    QTest::addColumn<bool>("goesOn");
    QTest::newRow("the provider fails once")
        << "sk-abcdefgh1234" << 500 << "ai:unavailable" << true;
    QTest::newRow("the key is refused") << "sk-wrong-abcdefgh" << 0 << "ai:authFailed" << false;
}

void TestGameAssistant::goesOnWithTheNextLine() {
    QFETCH(QString, key);
    QFETCH(int, status);
    QFETCH(bool, goesOn);
    choose(AiProvider::openai, key);
    if (status)
        server_->injectFault({.path = "/openai/v1/responses", .status = status, .times = 1});
    learner_->app->platform.host->registerMethod("quelta/game-ocr", "recognizeProfileImage",
        [](auto) { return recognized("剣を磨いていた。"); });
    GameAiOcr ocr(session());
    QStringList texts;
    connect(&ocr, &GameAiOcr::read, this, [&](const QString &text) { texts += text; });
    ocr.setOn(true);
    ocr.start();
    QTRY_VERIFY(!ocr.code().isEmpty());
    QTEST(ocr.code(), "code");
    QCOMPARE(ocr.isRunning(), goesOn);
    if (!goesOn) return;
    QTRY_COMPARE(texts, QStringList{"剣を磨いていた。"});  // by the host
    picture_ = 5;
    QTRY_COMPARE(texts.size(), 2);
    QVERIFY(texts.last().contains("約束"));
    QCOMPARE(ocr.code(), "");
}

void TestGameAssistant::waitsWhileTheProviderRefusesTooMany() {
    choose(AiProvider::openai, "sk-abcdefgh1234");
    const dev::Fault limit{
        .path = "/openai/v1/responses", .status = 429, .retryAfter = 3, .times = 1};
    server_->injectFault(limit);
    GameAiOcr ocr(session());
    QString text;
    connect(&ocr, &GameAiOcr::read, this, [&](const QString &read) { text = read; });
    ocr.setOn(true);
    ocr.start();
    QTRY_COMPARE(ocr.code(), "ai:paused");
    picture_ = 5;
    QTest::qWait(1500);
    QCOMPARE(questions(), 1u);
    QTRY_VERIFY(text.contains("約束"));
    QCOMPARE(ocr.code(), "");
    ocr.stop();

    server_->injectFault(limit);
    GameTranslation translation(session());
    translation.follow("約束の時間だ。");
    translation.setOn(true);
    QTRY_COMPARE(translation.status(), "error");
    translation.follow("さあ、出発しよう。");
    QCOMPARE(translation.status(), "error");
    QTRY_COMPARE(translation.status(), "ready");
    QCOMPARE(questions(), 4u);
}

void TestGameAssistant::leavesToTheHostWhatNeverRests() {
    choose(AiProvider::openai, "sk-abcdefgh1234");
    HostChannels &host = *learner_->app->platform.host;
    host.registerMethod(
        "quelta/game-ocr", "captureImage", [this](auto) { return pictureOf(++picture_ % 17); });
    host.registerMethod("quelta/game-ocr", "recognizeProfileImage",
        [](auto) { return recognized("剣を磨いていた。"); });
    GameAiOcr ocr(session());
    QStringList texts;
    connect(&ocr, &GameAiOcr::read, this, [&](const QString &text) { texts += text; });
    ocr.setOn(true);
    ocr.start();
    QTRY_COMPARE(texts, QStringList{"剣を磨いていた。"});
    QTest::qWait(1200);
    QCOMPARE(texts.size(), 1);
    QCOMPARE(questions(), 0u);
}

/// Lines are gone before the language model answers. These are translated as the host reads them.
void TestGameAssistant::readsNoLessThanTheHost() {
    choose(AiProvider::openai, "sk-abcdefgh1234");
    server_->injectFault(
        {.path = "/openai/v1/responses", .delay = std::chrono::seconds(15), .times = 1});
    QString line;
    QHash<QByteArray, QString> captured;
    HostChannels &host = *learner_->app->platform.host;
    host.registerMethod("quelta/game-ocr", "captureImage", [&](auto) {
        const QByteArray file = pngOf(textBox(line));
        captured[file] = line;
        return file;
    });
    host.registerMethod("quelta/game-ocr", "recognizeProfileImage", [&](const QVariantMap &given) {
        // the host itself sees no text appear
        QTimer::singleShot(
            50, &host, [&] { host.publish("quelta/game-ocr/events", toEvent(GameOcrState{})); });
        return recognized(captured[given["bytes"].toByteArray()]);
    });
    auto &words = session().service<GameVocabularyController>();
    words.translation().setOn(true);
    QStringList said, shown;
    connect(
        &words.assistant(), &GameAiOcr::read, &words, [&](const QString &text) { shown += text; });
    words.assistant().setOn(true);
    words.assistant().start();
    for (const char *next : {"剣を磨いていた。", "宿屋はどこですか？", "船は明日の朝に出る。"}) {
        said += line = next;
        QTRY_COMPARE(shown, said);
        QTRY_COMPARE(questions(), size_t(said.size()));  // the first image, and translations
        if (said.size() > 1) QTRY_VERIFY(words.translation().text().startsWith(said.end()[-2]));
        QTest::qWait(1200);
    }
    QTRY_COMPARE(shown.size(), 4);
    QVERIFY(shown.last().contains("約束"));  // the answer for the last line
    QTRY_COMPARE(words.translation().status(), "ready");
    QTRY_VERIFY(words.translation().text().contains("約束"));
    QCOMPARE(questions(), 5u);
}

/// Visual novels may add each sentence below the others. Only the new one is sent.
void TestGameAssistant::followsFilledPage() {
    choose(AiProvider::openai, "sk-abcdefgh1234");
    const QSize size(1040, 320);
    QString page;
    HostChannels &host = *learner_->app->platform.host;
    host.registerMethod(
        "quelta/game-ocr", "captureImage", [&](auto) { return pngOf(textBox(page, size)); });
    host.registerMethod(
        "quelta/game-ocr", "recognizeProfileImage", [&](auto) { return recognized(page); });
    auto &words = session().service<GameVocabularyController>();
    words.assistant().setOn(true);
    words.assistant().start();
    int height = size.height() + 1;
    for (const char *next : {"私がこの村に来たのは、十年ぶりのことだった。", "駅前には誰もいない。",
             "振り返ると、美咲が立っていた。"}) {
        page = (page + '\n' + next).trimmed();
        QTRY_COMPARE(words.state().sourceText, next);
        const size_t before = questions();
        QTRY_COMPARE(questions(), before + 1);
        QTRY_VERIFY(!words.assistant().isRecognizing());
        const std::string body = server_->requests("POST", "/openai/v1/responses").back().body;
        static const QRegularExpression file("base64,([^\"]+)");
        const QByteArray sent = file.match(QString::fromStdString(body)).captured(1).toLatin1();
        const QImage picture = QImage::fromData(QByteArray::fromBase64(sent));
        QVERIFY(!picture.isNull() && picture.height() < height);
        height = picture.height();
        QTest::qWait(1000);  // until the player goes on
    }
}

void TestGameAssistant::whatItReadStaysWithItsPicture() {
    choose(AiProvider::openai, "sk-abcdefgh1234");
    auto &words = session().service<GameVocabularyController>();
    const auto deviceReads = [&](const char *text, int sequence) {
        learner_->app->platform.host->publish("quelta/game-ocr/events",
            toEvent(GameOcrResult{
                .status = "ok", .text = text, .code = "recognized", .sequence = sequence}));
        QTest::qWait(200);
        return words.state().sourceText;
    };
    words.assistant().readOnce(true);
    QTRY_VERIFY(words.state().sourceText.contains("約束"));
    QVERIFY(deviceReads("的束の時間だ。", 1).contains("約束"));
    picture_ = 5;
    QCOMPARE(deviceReads("さあ、出発しよう。", 2), "さあ、出発しよう。");
}

void TestGameAssistant::readsBetterWhatTheHostReads_data() {
    QTest::addColumn<QString>("key");
    QTest::addColumn<QString>("meanwhile");
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("code");
    QTest::addColumn<bool>("staysOn");
    QTest::newRow("it does") << "sk-abcdefgh1234" << "" << "約束" << "" << true;
    QTest::newRow("its key is refused")
        << "sk-wrong-abcdefgh" << "" << "的束" << "ai:authFailed" << false;
    QTest::newRow("the host stops") << "sk-abcdefgh1234" << "stop" << "的束" << "" << true;
    QTest::newRow("the learner writes") << "sk-abcdefgh1234" << "write" << "的束" << "" << true;
}

void TestGameAssistant::readsBetterWhatTheHostReads() {
    QFETCH(QString, key);
    QFETCH(QString, meanwhile);
    choose(AiProvider::openai, key);
    auto &words = session().service<GameVocabularyController>();
    QString told;  // events for the overlay
    HostChannels &host = *learner_->app->platform.host;
    host.registerMethod("quelta/game-ocr", "publishVocabulary", [&](const QVariantMap &words) {
        told = words["code"].toString();
        return QVariant();
    });
    const auto tell = [&](const auto &event) {
        learner_->app->platform.host->publish("quelta/game-ocr/events", toEvent(event));
    };
    words.assistant().setOn(true);
    tell(GameOcrState{.running = true});
    if (!meanwhile.isEmpty())
        server_->injectFault({.path = "/openai/v1/responses", .delay = std::chrono::seconds(20)});
    tell(GameOcrResult{
        .status = "ok", .text = "的束の時間だ。", .code = "recognized", .sequence = 1});
    QTRY_COMPARE(words.state().code, "ai_reading");
    if (meanwhile == "stop") tell(GameOcrState{});
    if (meanwhile == "write") words.textFilter().hold(true);
    QTRY_COMPARE(words.state().code, "found");
    QFETCH(QString, text);
    QVERIFY(words.state().sourceText.contains(text));
    QTEST(words.assistant().code(), "code");
    QTEST(words.assistant().isOn(), "staysOn");
    QFETCH(QString, code);
    QTRY_COMPARE(told, code.isEmpty() ? "found" : code);
}

/// Also while an image is being recognized.
void TestGameAssistant::itsContinuousRecognitionCanBeStopped() {
    choose(AiProvider::openai, "sk-abcdefgh1234");
    auto &assistant = session().service<GameVocabularyController>().assistant();
    assistant.setOn(true);
    learner_->app->platform.host->publish("quelta/game-ocr/events",
        toEvent(GameOcrState{.region = GameOcrRegion::of({0, 0, 400, 100})}));
    server_->injectFault({.path = "/openai/v1/responses", .delay = std::chrono::seconds(20)});
    learner_->app->router.go("/game-ocr");
    learner_->press("game-ocr-scan-toggle");
    QTRY_VERIFY(assistant.isRecognizing());
    QVERIFY(learner_->reads("game-ocr-scan-toggle", GameOcrTexts(learner_->app->texts).stop()));
    learner_->press("game-ocr-scan-toggle");
    QVERIFY(!assistant.isRunning());
}

void TestGameAssistant::tellsWhyItDoesNot_data() {
    QTest::addColumn<AiProvider>("provider");
    QTest::addColumn<QString>("key");
    QTest::addColumn<QString>("code");
    QTest::newRow("OpenAI refuses the key")
        << AiProvider::openai << "sk-wrong-abcdefgh" << "ai:authFailed";
    QTest::newRow("Anthropic refuses the key")
        << AiProvider::claude << "sk-ant-wrong-abcdefgh" << "ai:authFailed";
    QTest::newRow("Anthropic reads") << AiProvider::claude << "sk-ant-abcdefgh1234" << "";
}

void TestGameAssistant::tellsWhyItDoesNot() {
    QFETCH(AiProvider, provider);
    QFETCH(QString, key);
    choose(provider, key);
    GameAiOcr ocr(session());
    bool read = false;
    connect(&ocr, &GameAiOcr::read, this, [&] { read = true; });
    ocr.readOnce(true);
    QTRY_VERIFY(read || !ocr.code().isEmpty());
    QTEST(ocr.code(), "code");
}

QTEST_MAIN(TestGameAssistant)
#include "test_game_assistant.moc"
