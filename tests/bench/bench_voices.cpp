// A downloaded voice: what was heard before is there at once, and the thread that draws does
// nothing but ask.
#include "speech/neural_voice.h"
#include "tests/result_of.h"
#include <QElapsedTimer>
#include <ctime>

/// Works as long as a small model does.
struct Hum : SpeechModel {
    QByteArray synthesize(const QString &, const QString &) override {
        QElapsedTimer clock;
        clock.start();
        while (clock.elapsed() < 200) {}
        return "RIFF" + QByteArray(88200, 'w');
    }
};

int main(int count, char **arguments) {
    QCoreApplication program(count, arguments);
    NeuralVoice voice([] { return new Hum; });
    const auto milliseconds = [&] {
        QElapsedTimer clock;
        clock.start();
        resultOf(voice.synthesize("約束を守るのは大切だ。", "3"));
        return double(clock.nsecsElapsed()) / 1e6;
    };
    timespec before, after;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &before);
    const double anew = milliseconds();
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &after);
    const double own =
        double(after.tv_sec - before.tv_sec) * 1e3 + double(after.tv_nsec - before.tv_nsec) / 1e6;
    std::printf(
        "A sentence heard before beside one spoken anew: %.2f ms, ratio %.3f (at most 0.05)\n",
        milliseconds(), milliseconds() / anew);
    std::printf(
        "What it asks of the thread that draws: %.1f ms, ratio %.2f (at most 1)\n", own, own / 8);
}
