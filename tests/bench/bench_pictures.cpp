// How much of the text in pictures is read wrongly, and how long that takes beside Tesseract alone:
// bench_pictures [folder]
#include "core/lazy_library.h"
#include "core/picture.h"
#include "host/picture_reader/picture_reader.h"
#include "quickest.h"
#include "tests/host/pictures_of_text.h"
#include <tesseract/baseapi.h>

/// Tesseract reads whole pictures by itself.
struct Alone : tesseract::TessBaseAPI {
    explicit Alone(const char *languages) {
        if (Init(nullptr, languages)) qFatal("Tesseract lacks Japanese");
        SetVariable("debug_file", "/dev/null");
    }
    double timeFor(const QImage &grey) {
        return quickest([&] {
            SetImage(grey.constBits(), grey.width(), grey.height(), 1, int(grey.bytesPerLine()));
            const std::unique_ptr<char[]> text(GetUTF8Text());
        });
    }
};

int main(int argc, char *argv[]) {
    QCoreApplication program(argc, argv);
    const QString folder = program.arguments().value(1, "tests/host/pictures");
    const std::unique_ptr<OcrEngine> reader(
        resolveFunction<OcrEngine *()>("picture_reader", "createOcrEngine")());
    Alone alone("jpn+jpn_vert"), aloneInRows("jpn");

    qsizetype letters = 0, wrong = 0;
    double taken = 0, takenAlone = 0, takenInRows = 0, longest = 0;
    const auto texts = textsOnPictures(folder);
    for (const auto &[name, text] : texts.asKeyValueRange()) {
        const QImage picture = decodePicture(contentsOf(QUrl::fromLocalFile(folder + '/' + name))),
                     grey = picture.convertToFormat(QImage::Format_Grayscale8);
        QString read;
        for (const OcrLine &line : reader->read(picture)) read += line.text;
        letters += text.size();
        wrong += wrongLetters(read, text);
        const double time = quickest([&] { reader->read(picture); });
        taken += time;
        longest = std::max(longest, time);
        takenAlone += alone.timeFor(grey);
        takenInRows += aloneInRows.timeFor(grey);
    }
    const double share = 100.0 * double(wrong) / double(letters);
    printf(
        "%.1f %% of the letters in pictures read wrongly, beside 1.5 %%: ratio %.2f (at most 1)\n",
        share, share / 1.5);
    printf(
        "reading %d pictures %.0f ms (the slowest %.0f ms), Tesseract alone %.0f ms, ratio %.2f "
        "(at most 1)\n",
        int(texts.size()), taken, longest, takenAlone, taken / takenAlone);
    printf("Tesseract alone, knowing that no picture has columns, %.0f ms\n", takenInRows);
}
