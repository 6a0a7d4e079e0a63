// The error rate and speed of text recognition in images, compared with Tesseract alone:
// bench_pictures [folder]
#include "core/picture.h"
#include "host/ocr_service.h"
#include "measure.h"
#include "native/ocr_recognizer.h"
#include "tests/host/pictures_of_text.h"
#include "tests/result_of.h"
#include <QBuffer>
#include <QGuiApplication>
#include <tesseract/baseapi.h>

extern "C" void omp_set_max_active_levels(int);

/// Each takes seconds, so that other load hardly matters.
static double timeOf(const std::function<void()> &run) { return quickest(run, processTime, 2); }

/// Tesseract with its own text detection.
struct Alone : tesseract::TessBaseAPI {
    explicit Alone(const char *languages) {
        if (Init(nullptr, languages)) qFatal("Tesseract lacks Japanese");
        SetVariable("debug_file", "/dev/null");
        omp_set_max_active_levels(0);  // its threads would spend most of the time on waiting
    }
    double timeFor(const QImage &grey) {
        return timeOf([&] {
            SetImage(grey.constBits(), grey.width(), grey.height(), 1, int(grey.bytesPerLine()));
            const std::unique_ptr<char[]> text(GetUTF8Text());
        });
    }
};

static QByteArray upsideDown(const QImage &picture) {
    QBuffer file;
    picture.transformed(QTransform().rotate(180)).save(&file, "PNG");
    return file.data();
}

int main(int argc, char *argv[]) {
    QGuiApplication program(argc, argv);
    const QString folder = program.arguments().value(1, "tests/host/pictures");
    HostChannels channels;
    const OcrService service(channels);
    OcrRecognizer recognizer(channels);
    Alone alone("jpn+jpn_vert");

    qsizetype letters = 0, wrong = 0;
    double taken = 0, takenAlone = 0, longest = 0, turned = 0;
    const auto texts = textsOnPictures(folder);
    for (const auto &[name, text] : texts.asKeyValueRange()) {
        const QByteArray file = contentsOf(QUrl::fromLocalFile(folder + '/' + name));
        const QImage picture = decodePicture(file);
        const auto read = [&](const QByteArray &bytes) {
            return resultOf(recognizer.recognize(bytes)).lines.join(QString());
        };
        letters += text.size();
        QString found;
        const double time = timeOf([&] { found = read(file); });
        wrong += wrongLetters(found, text);
        taken += time;
        longest = std::max(longest, time);
        const QByteArray turnedFile = upsideDown(picture);
        const double begin = processTime();  // once is enough for several reads
        read(turnedFile);
        turned += processTime() - begin;
        takenAlone += alone.timeFor(picture.convertToFormat(QImage::Format_Grayscale8));
    }
    limit("Percent of the letters in pictures read wrongly:",
        100.0 * double(wrong) / double(letters), 1.5);
    const Measurement upright{QString("Reading %1 pictures").arg(texts.size()), taken};
    compare({QString("%1 (the slowest %2 ms)").arg(upright.what).arg(int(longest)), taken},
        {"Tesseract alone", takenAlone}, 4);
    compare({"Reading them upside down", turned}, upright, 3);
}
