// How long a key pressed in a search box holds up the screen, before a learner with 3,000 words.
#include "learner.h"
#include <cstdio>

/// Milliseconds of the longest moment in which nothing else can happen while a letter is typed and
/// shown.
static double standstill(Learner &learner, const QString &letter) {
    QElapsedTimer clock;
    const auto taken = [&] { return double(clock.nsecsElapsed()) / 1e6; };
    clock.start();
    learner.type(letter);
    double longest = taken();
    for (int i = 0; i < 20; ++i) {
        clock.start();
        QCoreApplication::processEvents();
        longest = std::max(longest, taken());
        QThread::msleep(1);
    }
    return longest;
}

int main(int count, char **arguments) {
    QGuiApplication program(count, arguments);
    DevServer server;
    Learner learner(server, Demo);
    for (const auto &[page, box] : {std::pair("/words", "words-search-input"),
             std::pair("/words/create", "word-search-input")}) {
        learner.app->router.go(page);
        const QString letters = "nihonnotabemonowotaberunogasukidesu";
        // of the quickest rounds: whatever else the machine does only adds to them
        std::vector<double> times(letters.size(), 1e9);
        for (int round = 0; round < 5; ++round) {
            learner.type(box, {});
            learner.pressKey(Qt::Key_Backspace);
            for (qsizetype i = 0; i < letters.size(); ++i)
                times[i] = std::min(times[i], standstill(learner, letters.mid(i, 1)));
        }
        const double longest = std::ranges::max(times);
        std::printf("A key in the search box of %s: %.1f ms, ratio %.2f (at most 1)\n", page,
            longest, longest / 8);
    }
}
