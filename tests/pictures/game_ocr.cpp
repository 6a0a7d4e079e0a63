#include "ai_chat_settings.h"
#include "byok_key_storage.h"
#include "game_vocabulary_controller.h"
#include "native/game_ocr/game_messages.h"
#include "native/message.h"
#include "scenes.h"

template <class T>
static void tell(Learner &learner, const T &event) { learner.app->around.host->tell("quelta/game-ocr/events", toEvent(event)); }

/// The host reads this on the screen.
static void read(Learner &learner, const char *line) {
    static int sequence = 0;
    learner.app->router.go("/words");
    learner.app->router.go("/game-ocr");
    tell(learner, GameOcrState{.running = true, .screenPermissionGranted = true, .region = GameOcrRegion{0, 0, 800, 200}});
    tell(learner, GameOcrResult{"ok", line, "recognized", ++sequence});
    learner.reads("game-ocr-text-input", line);
    QTest::qWait(500);
}

static void translate(Learner &learner) {
    Session &session = *learner.app->session;
    auto &settings = session.the<AiChatSettings>();
    settings.enableAi().start();
    QTest::qWait(200);
    settings.acceptModelConsent(settings.selectedModel()).start();
    session.the<ByokKeyStorage>().write(settings.provider.value(), "sk-abcdefgh1234").start();
    QTest::qWait(200);
    session.the<GameVocabularyController>().translation().setOn(true);
}

Scenes gameOcrScenes(DevServer &server) {
    static const char *line = "急に雨が降り出したので、駅前の喫茶店で雨宿りをすることにした。約束の時間まで、あと少し。";
    return {
        {"game-ocr-reading", [](Learner &learner) { read(learner, line); }},
        {"game-ocr-partial", [&server](Learner &learner) {
             server.trouble({.path = "/v1/dictionary/cached-batch", .status = 200, .body = R"({"found": {}, "missing": []})", .times = 1});
             server.trouble({.path = "/v1/dictionary/resolve-batch", .status = 500, .times = 1});
             read(learner, "約束の時間だ。");
             tell(learner, GameOcrState{.screenPermissionGranted = true});
             tell(learner, GameOcrResult{"error", "", "region_display_changed", 1 << 20});
         }},
        {"game-ocr-offline", [&server](Learner &learner) {
             server.trouble({.path = "/v1/dictionary/segment", .status = 500, .times = 1});
             read(learner, "深い森を抜けると、小さな村が見えてきた。");
         }},
        {"game-ocr-translated", [](Learner &learner) { translate(learner); read(learner, line); }},
        {"game-ocr-settings", [](Learner &learner) { read(learner, line); learner.press("game-ocr-options-toggle"); }},
        {"game-ocr-wordbook", [](Learner &learner) {
             read(learner, line);
             for (const QQuickItem *control : learner.controls())
                 if (control->objectName().startsWith("game-ocr-word-add-to-book-")) return void(learner.press(control->objectName()));
         }},
    };
}
