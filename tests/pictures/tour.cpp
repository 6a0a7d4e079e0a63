#include "scenes.h"

/// Opens a tour of the manual and goes on to one of its steps.
static auto step(const QString &section, int number) {
    return [=](Learner &learner) {
        open(learner, "/settings/manual");
        learner.sees("manual-section-" + section);
        // it may lie below the window's edge
        learner.find("manual-section-" + section)->forceActiveFocus();
        learner.pressKey(Qt::Key_Return);
        learner.sees("tour-card");
        for (int i = 1; i < number; ++i) {
            learner.pressKey(Qt::Key_Return);
            QTest::qWait(800);
        }
    };
}

Scenes tourScenes(DevServer &) {
    return {
        {"tour-beside-a-tab", step("words-list", 1)},
        {"tour-below", step("words-list", 3)},
        {"tour-above", step("words-list", 6)},
        {"tour-word", step("word-detail", 5)},
        {"tour-quiz", step("quiz", 1)},
        {"tour-quiz-settings", step("quiz-settings", 9)},
        {"tour-assistant", step("assistant", 6)},
        {"tour-without-a-thing", step("add-word-ocr", 2)},
    };
}
