// The time to recognize a handwritten word.
#include "handwriting/word_reader.h"
#include "measure.h"
#include "tests/handwriting/everyday_words.h"
#include "tests/handwriting/pen.h"
#include <QGuiApplication>

int main(int argc, char *argv[]) {
    QGuiApplication program(argc, argv);
    const WordReader reader(QCoreApplication::applicationDirPath() + "/handwriting");
    Pen pen;
    QList<QList<InkStroke>> words;
    for (const QString &word : everydayWords) words += pen.write(word);
    const double begin = threadTime();
    for (const auto &ink : words) reader.read(ink);
    const double mean = (threadTime() - begin) / double(words.size());
    compare({"Recognizing a handwritten word", mean}, pageOfText(), 1);
}
