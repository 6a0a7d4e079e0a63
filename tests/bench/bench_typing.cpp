// How long a key press in a search box blocks the UI thread, with 3,000 words.
#include "learner.h"
#include "measure.h"

int main(int count, char **arguments) {
    QGuiApplication program(count, arguments);
    const Measurement reference = pageOfText();
    DevServer server;
    Learner learner(server, Demo);
    for (const auto &[page, box] : {std::pair("/words", "words-search-input"),
             std::pair("/words/create", "word-search-input")}) {
        learner.app->router.go(page);
        const QString letters = "nihonnotabemonowotaberunogasukidesu";
        // minimum of several runs, since other load only adds to it
        std::vector<double> times(letters.size(), 1e9);
        for (int round = 0; round < 5; ++round) {
            learner.type(box, {});
            learner.pressKey(Qt::Key_Backspace);
            for (qsizetype i = 0; i < letters.size(); ++i)
                times[i] = std::min(times[i], longestBlock([&] {
                    QSignalSpy frames(&learner.window, &QQuickWindow::frameSwapped);
                    learner.type(letters.mid(i, 1));
                    if (!waitUntil([&] { return !frames.isEmpty(); })) qFatal("No letter is shown");
                }));
        }
        compare({QString("A key in the search box of %1").arg(page), std::ranges::max(times)},
            reference, 1);
    }
}
