#include "features/welcome/first_tour.h"
#include "scenes.h"
#include "session.h"

static void goOnTo(Learner &learner, int step) {
    learner.sees("tour-card");
    for (int i = 1; i < step; ++i) {
        learner.pressKey(Qt::Key_Return);
        QTest::qWait(800);
    }
}

static auto firstTour(int step) {
    return [=](Learner &learner) {
        learner.app->router.go("/quiz");  // ends the previous tour
        QCoreApplication::processEvents();
        learner.app->session->service<FirstTour>().begin(*learner.app);
        goOnTo(learner, step);
    };
}

/// Opens a tour of the manual at one of its steps.
static auto step(const QString &section, int number) {
    return [=](Learner &learner) {
        open(learner, "/settings/manual");
        learner.sees("manual-section-" + section);
        // scrolls it into view
        learner.find("manual-section-" + section)->forceActiveFocus();
        learner.pressKey(Qt::Key_Return);
        goOnTo(learner, number);
    };
}

Scenes tourScenes(DevServer &) {
    return {
        {"first-tour", firstTour(1)},
        {"first-tour-settings", firstTour(2)},
        {"first-tour-manual", firstTour(3)},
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
