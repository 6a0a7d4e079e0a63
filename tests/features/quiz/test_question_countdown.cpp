#include "features/quiz/question_countdown.h"

class TestQuestionCountdown : public QObject {
    Q_OBJECT
private slots:
    void countsWhileSomebodyIsThere_data();
    void countsWhileSomebodyIsThere();
};

using Steps = std::function<void(QuestionCountdown &)>;

/// Seconds pass, and the next question follows each that expires.
static void wait(QuestionCountdown &countdown, int seconds) {
    for (int second = 0; second < seconds; ++second) {
        if (countdown.state() == QuestionCountdown::Running) countdown.tick();
        if (countdown.state() == QuestionCountdown::Ended)
            countdown.setQuestion(countdown.question() + "+");
    }
}

void TestQuestionCountdown::countsWhileSomebodyIsThere_data() {
    QTest::addColumn<Steps>("steps");
    QTest::addColumn<QuestionCountdown::State>("state");
    QTest::addColumn<int>("remaining");
    QTest::addColumn<int>("expired");
    const auto row = [](const char *name, QuestionCountdown::State state, int remaining,
                         int expired, Steps steps) {
        QTest::newRow(name) << steps << state << remaining << expired;
    };
    const auto running = QuestionCountdown::Running;
    row("a second passes", running, 9, 0, [](auto &countdown) { wait(countdown, 1); });
    row("the time is up", running, 9, 1, [](auto &countdown) { wait(countdown, 11); });
    row("the next question comes early", running, 10, 0, [](auto &countdown) {
        wait(countdown, 7);
        countdown.setQuestion("2");
    });
    row("a sheet covers the question", QuestionCountdown::Paused, 7, 0, [](auto &countdown) {
        wait(countdown, 3);
        countdown.setSeen(false);
        wait(countdown, 60);
    });
    row("it is closed", running, 5, 0, [](auto &countdown) {
        wait(countdown, 3);
        countdown.setSeen(false);
        wait(countdown, 60);
        countdown.setSeen(true);
        wait(countdown, 2);
    });
    row("nobody is there", QuestionCountdown::Unattended, 10, 2,
        [](auto &countdown) { wait(countdown, 600); });
    row("somebody comes back", running, 8, 2, [](auto &countdown) {
        wait(countdown, 600);
        countdown.attend();
        wait(countdown, 2);
    });
    row("somebody thinks for long", running, 5, 2, [](auto &countdown) {
        wait(countdown, 15);
        countdown.attend();
        wait(countdown, 10);
    });
    row("a new day's question appears", QuestionCountdown::Unattended, 10, 0, [](auto &countdown) {
        countdown.clock = [] { return momentNow() + std::chrono::hours(8); };
        countdown.setQuestion("2");
        wait(countdown, 60);
    });
    row("the computer sleeps", QuestionCountdown::Unattended, 10, 0, [](auto &countdown) {
        wait(countdown, 3);
        countdown.clock = [] { return momentNow() + std::chrono::hours(4); };
        wait(countdown, 60);
    });
    row("there is no limit", QuestionCountdown::Ended, 0, 0,
        [](auto &countdown) { countdown.setSeconds(0); });
}

void TestQuestionCountdown::countsWhileSomebodyIsThere() {
    QFETCH(Steps, steps);
    QuestionCountdown countdown;
    countdown.setSeconds(10);
    countdown.setQuestion("1");
    countdown.setSeen(true);
    const QSignalSpy expired(&countdown, &QuestionCountdown::expired);
    steps(countdown);
    QTEST(countdown.state(), "state");
    QTEST(countdown.remaining(), "remaining");
    QTEST(int(expired.count()), "expired");
}

QTEST_MAIN(TestQuestionCountdown)
#include "test_question_countdown.moc"
