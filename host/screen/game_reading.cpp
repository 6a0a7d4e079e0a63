/*
 * Reads the text in a picture of a game, a second time from only its lightest parts if the first
 * reading is empty or unsure, and returns whichever reading is worth more.
 */
#include "game_reading.h"
#include "game_text.h"

/// How much was read, and how surely.
static double worth(const QList<ReadLine> &lines) {
    // Letters count by how far their line's confidence is above 0.5: ten at 0.9 add 4, twenty at
    // 0.4 take away 2.
    double sure = 0;
    for (const ReadLine &line : lines) sure += double(line.text.size()) * (line.confidence - 0.5);
    return sure;
}

static bool isUnsure(const QList<ReadLine> &lines) {
    return lines.isEmpty() || std::ranges::any_of(lines, [](const ReadLine &line) { return line.confidence < 0.8; });
}

/// Only the lightest parts of a picture, dark on white.
static QImage lightestParts(const QImage &picture) {
    QImage grey = picture.convertToFormat(QImage::Format_Grayscale8);
    for (int y = 0; y < grey.height(); ++y) {
        uchar *row = grey.scanLine(y);
        // Grey up to 190 turns white, 220 becomes 135, and from 254 on it is black.
        for (int x = 0; x < grey.width(); ++x) row[x] = uchar(255 - std::clamp((row[x] - 190) * 4, 0, 255));
    }
    return grey.convertToFormat(QImage::Format_RGB32);
}

/// Whoever plays doesn't wait longer: the text has long changed.
static Task<QList<ReadLine>> readInTime(TextRecognition &reader, QImage picture) {
    const Task<QList<ReadLine>> reading = reader.read(picture);
    co_await waitAtMost(reader, std::chrono::seconds(30), reading);
    if (!reading.settled()) throw ChannelFailure("ocr_timeout");
    co_return co_await reading;
}

Task<GameReading> readGame(TextRecognition &reader, QImage picture) {
    GameReading plain{gameBodyLines(co_await readInTime(reader, picture)), picture};
    if (!isUnsure(plain.lines)) co_return plain;
    const GameReading light{gameBodyLines(co_await readInTime(reader, co_await inBackground([picture] { return lightestParts(picture); }))), picture};
    // On a tie the plain reading stays. An empty one is worth 0, so it also beats light lines with
    // confidences below 0.5.
    co_return worth(light.lines) > worth(plain.lines) ? light : plain;
}
