#include "scenes.h"

Scenes practiceScenes(DevServer &) {
    return {
        {"practice-turned",
            [](Learner &learner) {
                open(learner, "/words/random-practice");
                learner.press("practice-card");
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
