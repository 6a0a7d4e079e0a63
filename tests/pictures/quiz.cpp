#include "scenes.h"
#include "quiz_session.h"
#include "session.h"

/// The daily quiz from its beginning, with cards of one kind.
Scenes quizScenes(DevServer &server) {
    const auto scene = [&](const QString &name, const std::string &settings, const QStringList &presses) {
        return Scene{"quiz-" + name, [=, &server](Learner &learner) {
                         open(learner, "/quiz");
                         auto &quiz = learner.app->session->the<QuizSession>();
                         for (const char *table : {"reviews", "decks"}) server.rows(std::string("delete from ") + table + " where studyDate = :day", {{"day", quiz.state().studyDate.toStdString()}});
                         server.rows("update settings set writingQuizEnabled = 1, " + settings);
                         const int before = quiz.state().deck;
                         quiz.restart();
                         (void)QTest::qWaitFor([&] { return quiz.state().deck > before && !quiz.isOutdated(); });
                         for (const QString &key : presses) learner.press(key);
                     }};
    };
    const std::string words = "exampleQuizRatio = 0, writingQuizRatio = 0, timeLimitSeconds = 30, sessionSize = 30", examples = "exampleQuizRatio = 100, writingQuizRatio = 0, timeLimitSeconds = 30",
                      writing = "exampleQuizRatio = 0, writingQuizRatio = 100";
    QStringList wholeDay;
    for (const char *key : {"quiz-rate-easy", "quiz-rate-good", "quiz-rate-again", "quiz-rate-hard", "quiz-rate-good", "quiz-rate-easy"}) wholeDay << key << "quiz-word-confirm-next";
    return {
        scene("word", words, {}),
        scene("word-turned", words, {"quiz-card-tap", "quiz-show-examples"}),
        scene("word-rated", words, {"quiz-card-tap", "quiz-rate-good"}),
        scene("word-seen-again", words, {"quiz-rate-good", "quiz-word-confirm-next", "quiz-prev-card"}),
        scene("example", examples, {}),
        scene("example-answered", examples, {"quiz-example-choice-0"}),
        scene("writing", writing, {}),
        scene("writing-answered", writing, {"quiz-writing-dont-know"}),
        scene("report", "exampleQuizRatio = 0, writingQuizRatio = 0, sessionSize = 6", wholeDay + QStringList{"quiz-report-accuracy-value"}),
    };
}
