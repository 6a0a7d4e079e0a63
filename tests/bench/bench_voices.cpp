// Downloaded voices: repeated texts come from the cache, and synthesis doesn't block the UI thread.
#include "measure.h"
#include "speech/neural_voice.h"
#include "tests/result_of.h"

/// Takes as long as a small model.
struct Hum : SpeechModel {
    QByteArray synthesize(const QString &, const QString &) override {
        const double begin = wallTime();
        while (wallTime() < begin + 200) {}
        return "RIFF" + QByteArray(88200, 'w');
    }
};

int main(int count, char **arguments) {
    QCoreApplication program(count, arguments);
    NeuralVoice voice([] { return new Hum; });
    const auto milliseconds = [&] {
        const double begin = wallTime();
        resultOf(voice.synthesize("約束を守るのは大切だ。", "3"));
        return wallTime() - begin;
    };
    const double begin = threadTime();
    const Measurement synthesis{"synthesizing it", milliseconds()};
    compare({"UI thread", threadTime() - begin}, synthesis, 0.05);
    compare({"A sentence from the cache", milliseconds()}, synthesis, 0.05);
}
