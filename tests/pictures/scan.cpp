#include "scenes.h"

Scenes scanScenes(DevServer &) {
    const auto scan = [](Learner &learner) {
        learner.app->router.go("/words");
        learner.app->router.go("/words/scan-text", "昨日は友達と近所の喫茶店へ行きました。\n静かな店内で、窓際の席から桜並木が見えた。\nマスターが淹れてくれた珈琲は香りがよく、つい長居してしまった。");
        learner.sees("scan-word-tile-1");
    };
    const auto pressing = [=](const char *key) { return [=](Learner &learner) { scan(learner); learner.press(key); }; };
    return {{"words-scan-text-found", scan}, {"words-scan-text-source", pressing("scan-source-button")}, {"words-scan-text-levels", pressing("scan-jlpt-preset")}};
}
