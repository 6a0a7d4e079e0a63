#include "features/quiz/quiz_session.h"
#include "scenes.h"
#include "session.h"

static QuizSession &quizOf(Learner &learner) {
    return learner.app->session->service<QuizSession>();
}

static void beginAnew(Learner &learner) {
    auto &quiz = quizOf(learner);
    const int before = quiz.state().sessionNumber;
    quiz.restart();
    (void)waitUntil([&] { return quiz.state().sessionNumber > before && !quiz.isBeingReplaced(); });
}

/// Not every word supports all types of cards, or has examples.
static void comeToCard(Learner &learner, QuizCardKind kind, bool hasExamples) {
    const auto &state = quizOf(learner).state();
    while (state.current() &&
        (state.current()->cardType != kind || (hasExamples && state.current()->examples.isEmpty())))
        for (const char *key : {"quiz-rate-good", "quiz-word-confirm-next"}) learner.press(key);
}

/// A new quiz with cards of one type.
Scenes quizScenes(DevServer &server) {
    const auto scene = [&](const QString &name, const std::string &settings, QuizCardKind kind,
                           const QStringList &presses) {
        return Scene{"quiz-" + name, [=, &server](Learner &learner) {
                         server.clearFaults();
                         open(learner, "/quiz");
                         for (const char *table : {"reviews", "decks"})
                             server.rows(
                                 std::string("delete from ") + table + " where studyDate = :day",
                                 {{"day", quizOf(learner).state().day.studyDate.toStdString()}});
                         server.rows(
                             "update settings set writingQuizEnabled = 1, wordbookIds = '[]', "
                             "timeLimitSeconds = 30, " +
                             settings);
                         beginAnew(learner);
                         comeToCard(learner, kind, presses.contains("quiz-show-examples"));
                         for (const QString &key : presses)
                             if (key == "begin anew") beginAnew(learner);
                             // a click could meet a kanji
                             else if (key == "turn") learner.pressKey(Qt::Key_Space);
                             else learner.press(key);
                     }};
    };
    const auto refused = [&](Scene scene) {
        return Scene{
            scene.name, [=, &server](Learner &learner) {
                scene.prepare(learner);
                (void)waitUntil([&] {
                    return quizOf(learner).state().wordReviewSaveState ==
                        WordReviewSaveState::Saved;
                });
                server.injectFault(
                    {.method = "PATCH", .status = 409, .body = R"({"code":"REVISION_CONFLICT"})"});
                for (const char *key : {"quiz-word-choose-again", "quiz-rate-hard"})
                    learner.press(key);
                learner.sees("quiz-word-save-error");
            }};
    };
    const auto offline = [&](Scene scene) {
        return Scene{scene.name, [=, &server](Learner &learner) {
                         scene.prepare(learner);
                         server.injectFault({.method = "POST", .drop = dev::Fault::BeforeWork});
                         learner.press("quiz-rate-good");
                         learner.sees("quiz-word-save-error");
                     }};
    };
    const auto ended = [](Scene scene) {
        return Scene{scene.name, [=](Learner &learner) {
                         scene.prepare(learner);
                         learner.sees("quiz-listen-replay");
                     }};
    };
    const std::string words = "exampleQuizRatio = 0, writingQuizRatio = 0, sessionSize = 30",
                      examples = "exampleQuizRatio = 100, writingQuizRatio = 0, sessionSize = 30",
                      writing = "exampleQuizRatio = 0, writingQuizRatio = 100, sessionSize = 30";
    QStringList wholeDay;
    for (const char *key : {"quiz-rate-easy", "quiz-rate-good", "quiz-rate-again", "quiz-rate-hard",
             "quiz-rate-good", "quiz-rate-easy"})
        wholeDay << key << "quiz-word-confirm-next";
    return {
        scene("word", words, QuizCardKind::Word, {}),
        scene("word-turned", words, QuizCardKind::Word, {"turn", "quiz-show-examples"}),
        scene("word-rated", words, QuizCardKind::Word, {"turn", "quiz-rate-good"}),
        refused(scene("word-conflict", words, QuizCardKind::Word, {"quiz-rate-good"})),
        offline(scene("word-offline", words, QuizCardKind::Word, {})),
        scene("word-seen-again", words, QuizCardKind::Word,
            {"quiz-rate-good", "quiz-word-confirm-next", "quiz-prev-card"}),
        scene("word-of-the-morning", words, QuizCardKind::Word,
            {"quiz-rate-good", "quiz-word-confirm-next", "begin anew", "quiz-prev-card"}),
        scene("example", examples, QuizCardKind::Example, {}),
        scene("example-answered", examples, QuizCardKind::Example, {"quiz-example-choice-0"}),
        scene("example-of-the-morning", examples, QuizCardKind::Example,
            {"quiz-example-choice-0", "quiz-example-next", "begin anew", "quiz-prev-card"}),
        scene("writing", writing, QuizCardKind::Writing, {}),
        scene("writing-answered", writing, QuizCardKind::Writing, {"quiz-writing-dont-know"}),
        scene("writing-of-the-morning", writing, QuizCardKind::Writing,
            {"quiz-writing-dont-know", "quiz-writing-next", "begin anew", "quiz-prev-card"}),
        ended(scene("report", "exampleQuizRatio = 0, writingQuizRatio = 0, sessionSize = 6",
            QuizCardKind::Word, wholeDay + QStringList{"quiz-report-accuracy-value"})),
        scene("day-done", "exampleQuizRatio = 0, writingQuizRatio = 0, sessionSize = 6",
            QuizCardKind::Word, wholeDay + QStringList{"begin anew"}),
        scene("listen", "exampleQuizRatio = 0, writingQuizRatio = 0, sessionSize = 6",
            QuizCardKind::Word, wholeDay + QStringList{"quiz-listen-replay"}),
        scene("lost-wordbooks",
            words + ", wordbookIds = '[\"00000000-0000-4000-8000-000000000000\"]'",
            QuizCardKind::Word, {}),
    };
}
