#include "core/message.h"
#include "domain/game_ocr/game_messages.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/ai/keys/byok_key_storage.h"
#include "features/game_ocr/profiles/game_profile_controller.h"
#include "features/game_ocr/words/game_vocabulary_controller.h"
#include "result_of.h"
#include "scenes.h"
#include <QBuffer>
#include <QPainter>

template <class T>
static void tell(Learner &learner, const T &event) {
    learner.app->platform.host->publish("quelta/game-ocr/events", toEvent(event));
}

/// Simulates recognized text.
static void read(Learner &learner, const char *line) {
    static int sequence = 0;
    learner.app->session->service<GameProfileController>().select({});
    learner.app->router.go("/words");
    learner.app->router.go("/game-ocr");
    tell(learner,
        GameOcrState{.running = true,
            .screenPermissionGranted = true,
            .region = GameOcrRegion{0, 0, 800, 200}});
    tell(learner, GameOcrResult{.status = "ok", .code = "session_cleared", .sequence = ++sequence});
    tell(learner,
        GameOcrResult{.status = "ok", .text = line, .code = "recognized", .sequence = ++sequence});
    learner.reads("game-ocr-text-input", line);
    QTest::qWait(500);
}

static void translate(Learner &learner) {
    Session &session = *learner.app->session;
    auto &settings = session.service<AiChatSettings>();
    settings.enableAi().detach();
    QTest::qWait(200);
    settings.acceptModelConsent(settings.selectedModel()).detach();
    session.service<ByokKeyStorage>().write(settings.provider.value(), "sk-abcdefgh1234").detach();
    QTest::qWait(200);
    session.service<GameVocabularyController>().translation().setOn(true);
}

static constexpr QRect textPlace(152, 624, 976, 120);

static QByteArray pictureOf(const QString &line) {
    QImage picture(1280, 800, QImage::Format_RGB32);
    picture.fill("#24365a");
    QPainter painter(&picture);
    painter.fillRect(120, 600, 1040, 160, QColor("#101828"));
    painter.setPen(Qt::white);
    painter.setFont([] {
        QFont font("Noto Sans CJK JP");
        font.setPixelSize(28);
        return font;
    }());
    painter.drawText(textPlace, Qt::TextWrapAnywhere, line);
    painter.end();
    QBuffer file;
    picture.save(&file, "PNG");
    return file.data();
}

/// Starts a game with a profile.
static GameProfileController &play(Learner &learner, const QString &line) {
    HostChannels &host = *learner.app->platform.host;
    const GameProfileTarget window{.id = "window:1:2",
        .kind = "window",
        .appId = "game",
        .title = "雨の日の喫茶店",
        .label = "雨の日の喫茶店"};
    host.registerMethod("quelta/game-ocr", "listProfileTargets",
        [window](auto) { return toMessage(QList{window}); });
    host.registerMethod(
        "quelta/game-ocr", "captureProfileRegions", [line](const QVariantMap &question) {
            QList<GameProfileFrame> frames;
            for (const QVariant &region : question["regions"].toList())
                frames += {region.toMap()["id"].toString(), line, pictureOf(line)};
            return toMessage(frames);
        });
    host.registerMethod("quelta/game-ocr", "recognizeProfileImage", [line](auto) {
        return toMessage(GameProfileRecognition{.status = "ok",
            .text = line,
            .code = "recognized",
            .rows = {{.text = line, .box = textPlace}}});
    });
    auto &profiles = learner.app->session->service<GameProfileController>();
    tell(learner, GameOcrState{.screenPermissionGranted = true});
    learner.app->router.go("/words");
    learner.app->router.go("/game-ocr");
    if (profiles.state().profiles.isEmpty())
        resultOf(profiles.save({.name = "The café on a rainy day",
            .target = window,
            .regions = {{"text", 0.08, 0.74, 0.84, 0.21, "Dialogue"},
                {"choices", 0.3, 0.2, 0.4, 0.3, "Choices", GameRegionAiMode::AssistNew,
                    "openai"}}}));
    profiles.select(profiles.state().profiles[0].id);
    (void)waitUntil([&] { return !profiles.state().loading; });
    profiles.start();
    (void)waitUntil([&] {
        const auto &results = profiles.state().results;
        return !results.isEmpty() && !results[0].text.isEmpty();
    });
    profiles.stop();
    QTest::qWait(500);
    return profiles;
}

Scenes gameOcrScenes(DevServer &server) {
    static const char *line =
        "急に雨が降り出したので、駅前の喫茶店で雨宿りをすることにした。約束の時間まで、あと少し。";
    return {
        {"game-ocr-reading", [](Learner &learner) { read(learner, line); }},
        {"game-ocr-partial",
            [&server](Learner &learner) {
                server.injectFault({.path = "/v1/dictionary/cached-batch",
                    .status = 200,
                    .body = R"({"found": {}, "missing": []})",
                    .times = 1});
                server.injectFault(
                    {.path = "/v1/dictionary/resolve-batch", .status = 500, .times = 1});
                read(learner, "約束の時間だ。");
                tell(learner, GameOcrState{.screenPermissionGranted = true});
                tell(learner,
                    GameOcrResult{
                        .status = "error", .code = "region_display_changed", .sequence = 1 << 20});
            }},
        {"game-ocr-offline",
            [&server](Learner &learner) {
                server.injectFault({.path = "/v1/dictionary/segment", .status = 500, .times = 1});
                read(learner, "深い森を抜けると、小さな村が見えてきた。");
            }},
        {"game-ocr-translated",
            [](Learner &learner) {
                translate(learner);
                read(learner, line);
            }},
        {"game-ocr-settings",
            [](Learner &learner) {
                read(learner, line);
                learner.press("game-ocr-options-toggle");
            }},
        {"game-ocr-wordbook",
            [](Learner &learner) {
                read(learner, line);
                for (const QQuickItem *control : learner.controls())
                    if (control->objectName().startsWith("game-ocr-word-add-to-book-"))
                        return void(learner.press(control->objectName()));
            }},
        {"game-profile",
            [](Learner &learner) {
                play(learner, line);
                if (!learner.find("game-profile-ai-counts"))
                    learner.press("game-profile-results-toggle");
            }},
        {"game-profile-editor",
            [](Learner &learner) {
                play(learner, line)
                    .edit(learner.app->session->service<GameProfileController>().state().activeId);
                learner.sees("game-profile-region-draw");
            }},
        {"game-profile-history", [](Learner &learner) { play(learner, line).showHistory(); }},
    };
}
