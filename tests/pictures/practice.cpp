#include "scenes.h"

Scenes practiceScenes(DevServer &) {
    return {
        {"practice-turned",
            [](Learner &learner) {
                open(learner, "/words/random-practice");
                learner.sees("practice-card");
                learner.pressKey(Qt::Key_Space);  // a click could meet a kanji
            }},
        {"practice-done",
            [](Learner &learner) {
                open(learner, "/words/random-practice");
                learner.press("practice-master");
                while (learner.sees("practice-advance") && !learner.find("practice-again"))
                    learner.press("practice-advance");
            }},
    };
}
