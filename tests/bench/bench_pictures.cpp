// The error rate and speed of text recognition in images, compared with Tesseract alone:
// bench_pictures [folder]
#include "core/lazy_library.h"
#include "core/picture.h"
#include "host/picture_reader/picture_reader.h"
#include "measure.h"
#include "tests/host/pictures_of_text.h"
#include <tesseract/baseapi.h>

/// Tesseract with its own text detection.
struct Alone : tesseract::TessBaseAPI {
    explicit Alone(const char *languages) {
        if (Init(nullptr, languages)) qFatal("Tesseract lacks Japanese");
        SetVariable("debug_file", "/dev/null");
    }
    double timeFor(const QImage &grey) {
        const auto read = [&] {
            SetImage(grey.constBits(), grey.width(), grey.height(), 1, int(grey.bytesPerLine()));
            const std::unique_ptr<char[]> text(GetUTF8Text());
        };
        return quickest(read, processTime);
    }
};

int main(int argc, char *argv[]) {
    QCoreApplication program(argc, argv);
    const QString folder = program.arguments().value(1, "tests/host/pictures");
    const std::unique_ptr<OcrEngine> reader(
        resolveFunction<OcrEngine *()>("picture_reader", "createOcrEngine")());
    Alone alone("jpn+jpn_vert");

    qsizetype letters = 0, wrong = 0;
    double taken = 0, takenAlone = 0, longest = 0;
    const auto texts = textsOnPictures(folder);
    for (const auto &[name, text] : texts.asKeyValueRange()) {
        const QImage picture = decodePicture(contentsOf(QUrl::fromLocalFile(folder + '/' + name))),
                     grey = picture.convertToFormat(QImage::Format_Grayscale8);
        QString read;
        const auto readIt = [&] {
            return reader->read(picture, [] { return false; }, OcrMode::WithMeanings);
        };
        for (const OcrLine &line : readIt()) read += line.text;
        letters += text.size();
        wrong += wrongLetters(read, text);
        const double time = quickest(readIt, processTime);
        taken += time;
        longest = std::max(longest, time);
        takenAlone += alone.timeFor(grey);
    }
    limit("Percent of the letters in pictures read wrongly:",
        100.0 * double(wrong) / double(letters), 1.5);
    compare({QString("Reading %1 pictures (the slowest %2 ms)").arg(texts.size()).arg(int(longest)),
                taken},
        {"Tesseract alone", takenAlone}, 1);
}
