// How long the daily quiz blocks the UI thread: while a deck of 200 cards is created, and from a
// rating to the next card.
#include "features/quiz/quiz_session.h"
#include "measure.h"
#include "session.h"
#include "tests/learner.h"

int main(int argc, char *argv[]) {
    QGuiApplication program(argc, argv);
    DevServer server;
    Learner learner(server, Demo);
    server.rows(
        "update settings set sessionSize = 200, exampleQuizRatio = 50, writingQuizRatio = 0");
    learner.app->router.go("/quiz");
    auto &quiz = learner.app->session->service<QuizSession>();
    const auto ready = [&] { return quiz.status() == ViewModel::Ready && !quiz.isBeingReplaced(); };
    if (!waitUntil(ready) || quiz.state().total() < 200) qFatal("There are no 200 cards");

    const Measurement page = pageOfText();
    std::vector<double> building;
    for (int i = 0; i < 9; ++i)
        building.push_back(longestBlock([&] {
            quiz.restart();
            if (!waitUntil(ready)) qFatal("No deck came");
        }));
    compare({"Building a deck of 200 cards blocks the UI thread for", median(building)}, page, 1);

    std::vector<double> rating, next;
    const auto draw = [&] {
        QSignalSpy drawn(&learner.window, &QQuickWindow::afterRendering);
        learner.window.update();
        while (drawn.isEmpty()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    };
    while (quiz.state().index < 100) {
        const QuizCard card = *quiz.state().current();
        draw();
        const double begin = threadTime();
        if (card.quiz) {
            quiz.choose(card.quiz->answer.term);
            draw();
            const double chosen = threadTime();
            quiz.rate(QuizRating::Good);
            draw();
            next.push_back(threadTime() - chosen);
        } else {
            quiz.selectWordRating(QuizRating::Good);
            draw();
            const double rated = threadTime();
            quiz.confirmWordRating();
            draw();
            rating.push_back(rated - begin);
            next.push_back(threadTime() - rated);
        }
        QTest::qWait(30);
    }
    compare({"Rating a word card", median(rating)}, page, 1);
    compare({"Showing the next card", median(next)}, page, 1);
}
