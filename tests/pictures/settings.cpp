#include "scenes.h"

Scenes settingsScenes(DevServer &) {
    return {
        {"settings-choosing-the-theme", [](Learner &learner) {
             learner.app->router.go("/settings");
             learner.press("settings-theme-row");
         }},
        {"feedback", [](Learner &learner) {
             learner.app->router.go("/settings");
             learner.app->reports.showFeedbackSheet().start();
             learner.press("feedback-sheet-category-1");
         }},
    };
}
