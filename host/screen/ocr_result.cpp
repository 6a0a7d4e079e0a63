/*
 * Turns a picture of a game into text with a status code. A file is decoded first, then the
 * picture is read as it is; if that reading is empty or has a doubtful line, a filtered copy is
 * read as well, and `worth` decides between the two. `resultOf` applies the size limits and
 * chooses the code. A `ChannelFailure` from the reader ends up as the code of the result, so
 * callers check the code for it.
 */
#include "ocr_result.h"
#include "core/picture.h"
#include "game_text.h"
#include <QBuffer>

/// Rates a result by its letters and confidence. Isolated letters count less, since they are often
/// errors.
static double worth(const QList<OcrLine> &lines) {
    double sure = 0;
    for (const OcrLine &line : lines) {
        const auto letters =
            std::ranges::count_if(line.text, [](QChar c) { return c.isLetterOrNumber(); });
        // One letter is deducted per line, so a line with one letter or none adds 0. Confidence
        // below 0.5 counts against the result: 11 letters at 0.9 add 10 * 0.4 = 4, at 0.3 they
        // take away 2.
        sure += double(std::max<qsizetype>(letters, 1) - 1) * (line.confidence - 0.5);
    }
    return sure;
}

static bool isUnsure(const QList<OcrLine> &lines) {
    return lines.isEmpty() ||
        std::ranges::any_of(lines, [](const OcrLine &line) { return line.confidence < 0.8; });
}

/// Extracts the brightest parts as black on white.
static QImage lightestParts(const QImage &picture) {
    // Grey up to 190 becomes white and from 254 on black, with a steep ramp between: 220 gives 255
    // - 120 = 135.
    QImage grey = picture.convertToFormat(QImage::Format_Grayscale8);
    for (int y = 0; y < grey.height(); ++y) {
        uchar *row = grey.scanLine(y);
        for (int x = 0; x < grey.width(); ++x)
            row[x] = uchar(255 - std::clamp((row[x] - 190) * 4, 0, 255));
    }
    return grey.convertToFormat(QImage::Format_RGB32);
}

QString OcrResult::status() const {
    static const QHash<QString, QString> others{{"recognized", "ok"},
        {"screen_permission_granted", "ok"}, {"no_text", "empty"}, {"session_cleared", "empty"},
        {"capture_cancelled", "cancelled"}, {"screen_permission_required", "permission_required"},
        {"screen_permission_denied", "permission_required"}};
    // A code without an entry here counts as an error, so a new harmless code must be added.
    return others.value(code, "error");
}

SeenText OcrResult::seen() const {
    SeenText seen{.isSure = std::ranges::all_of(lines, &OcrLine::isSure), .picture = picture};
    for (const OcrLine &line : lines)
        seen.rows += {.text = line.text, .box = line.box, .isColumn = line.column};
    return seen;
}

QVariantMap toMessage(const OcrResult &result, const QString &source) {
    return {{"status", result.status()}, {"text", result.text()}, {"code", result.code},
        {"lines", toMessage(result.lines)}, {"source", source}};
}

QByteArray pngOf(const QImage &picture) {
    const int longest = 2048;
    const bool large = std::max(picture.width(), picture.height()) > longest;
    QBuffer file;
    (large ? picture.scaled(longest, longest, Qt::KeepAspectRatio, Qt::SmoothTransformation)
           : picture)
        .save(&file, "PNG");
    return file.data();
}

static OcrResult resultOf(const QList<OcrLine> &lines, const QImage &picture) {
    const qsizetype mostLines = 1000, longest = 10'000;
    const OcrResult result{"recognized", lines, picture};
    // Exactly 1000 lines or 10,000 characters still pass. Beyond that, lines and picture are
    // dropped, while "no_text" keeps the picture.
    if (lines.size() > mostLines || result.text().size() > longest) return {"ocr_text_too_long"};
    return result.text().isEmpty() ? OcrResult{"no_text", {}, picture} : result;
}

Task<OcrResult> readGame(OcrService &reader, QImage picture, std::stop_token stop) {
    try {
        const auto plain = gameBodyLines(co_await reader.read(picture, stop));
        // A sure first reading saves the second pass.
        if (!isUnsure(plain)) co_return resultOf(plain, picture);
        const auto light = gameBodyLines(co_await reader.read(
            co_await inBackground([picture] { return lightestParts(picture); }), stop));
        // the letters are thinner there and may fall apart, so a slight advantage isn't enough
        co_return resultOf(worth(light) > 1.1 * worth(plain) ? light : plain, picture);
    } catch (const ChannelFailure &failure) { co_return {failure.what()}; }
}

Task<OcrResult> readGame(OcrService &reader, QByteArray file, std::stop_token stop) {
    const QImage picture = co_await inBackground([file] { return decodePicture(file); });
    co_return picture.isNull() ? OcrResult{"invalid_image"}
                               : co_await readGame(reader, picture, stop);
}
