// What the daily quiz asks of the thread that draws: while a deck of 200 cards is built, and from
// the press on a rating to the next card.
#include "quiz_session.h"
#include "session.h"
#include "tests/learner.h"
#include <ctime>

/// Milliseconds for which this thread has worked so far.
static double worked() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

/// Knows the longest piece of work that kept the screen from moving.
class Program : public QGuiApplication {
public:
    using QGuiApplication::QGuiApplication;
    bool notify(QObject *receiver, QEvent *event) override {
        // the server's work
        if (QThread::currentThread() != thread()) return QGuiApplication::notify(receiver, event);
        if (depth_++ == 0) begun_ = worked();
        const bool done = QGuiApplication::notify(receiver, event);
        if (--depth_ == 0) longest = std::max(longest, worked() - begun_);
        return done;
    }
    double longest = 0;

private:
    int depth_ = 0;
    double begun_ = 0;
};

static void report(const char *what, double ms) {
    std::printf("%s: %.1f ms, ratio %.2f (at most 1)\n", what, ms, ms / 8);
}

static double median(std::vector<double> values) {
    std::nth_element(values.begin(), values.begin() + values.size() / 2, values.end());
    return values[values.size() / 2];
}

int main(int argc, char *argv[]) {
    Program program(argc, argv);
    DevServer server;
    Learner learner(server, Demo);
    server.rows(
        "update settings set sessionSize = 200, exampleQuizRatio = 50, writingQuizRatio = 0");
    learner.app->router.go("/quiz");
    auto &quiz = learner.app->session->service<QuizSession>();
    const auto ready = [&] { return quiz.status() == ViewModel::Ready && !quiz.isOutdated(); };
    if (!waitUntil(ready) || quiz.state().total() < 200) qFatal("There are no 200 cards");

    std::vector<double> longest;
    for (int i = 0; i < 9; ++i) {
        quiz.restart();
        program.longest = 0;
        if (!waitUntil(ready)) qFatal("No deck came");
        longest.push_back(program.longest);
    }
    report("Building 200 cards, the longest piece", median(longest));

    std::vector<double> rating, next;
    const auto draw = [&] {
        QSignalSpy drawn(&learner.window, &QQuickWindow::afterRendering);
        learner.window.update();
        while (drawn.isEmpty()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    };
    while (quiz.state().index < 100) {
        const QuizCard card = *quiz.state().current();
        draw();
        const double before = worked();
        if (card.quiz) {
            quiz.choose(card.quiz->answer.term);
            draw();
            const double chosen = worked();
            quiz.rate(QuizRating::Good);
            draw();
            next.push_back(worked() - chosen);
        } else {
            quiz.selectWordRating(QuizRating::Good);
            draw();
            const double rated = worked();
            quiz.confirmWordRating();
            draw();
            rating.push_back(rated - before);
            next.push_back(worked() - rated);
        }
        QTest::qWait(30);
    }
    report("Rating a word card", median(rating));
    report("From a press to the next card on screen", median(next));
}
