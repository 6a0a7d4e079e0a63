// How long it takes to read a written word, beside what nobody notices.
#include "handwriting/word_reader.h"
#include "tests/handwriting/everyday_words.h"
#include "tests/handwriting/pen.h"
#include <QElapsedTimer>

int main(int argc, char *argv[]) {
    QCoreApplication program(argc, argv);
    const WordReader reader(QCoreApplication::applicationDirPath() + "/handwriting");
    Pen pen;
    double whole = 0, longest = 0;
    for (const QString &word : everydayWords) {
        const auto ink = pen.write(word);
        QElapsedTimer timer;
        timer.start();
        reader.read(ink);
        const double taken = double(timer.nsecsElapsed()) / 1e6;
        whole += taken;
        longest = std::max(longest, taken);
    }
    const double mean = whole / double(everydayWords.size());
    printf(
        "reading a written word %.1f ms on average (the slowest %.0f ms), beside 20 ms: ratio %.2f "
        "(at most 1)\n",
        mean, longest, mean / 20);
}
