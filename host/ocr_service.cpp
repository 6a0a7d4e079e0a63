#include "ocr_service.h"
#include "core/japanese.h"
#include "core/lazy_library.h"
#include "core/picture.h"
#include "joined_lines.h"
#include <QDeadlineTimer>
#include <QRegularExpression>

OcrService::OcrService(HostChannels &channels, std::chrono::milliseconds timeLimit)
    : timeLimit_(timeLimit), reader_([] {
          return resolveFunction<OcrEngine *()>("picture_reader", "createOcrEngine")();
      }) {
    channels.registerMethod(
        "quelta/ocr", "recognize", [this](const QVariantMap &arguments, std::stop_token stop) {
            return recognize(arguments["bytes"].toByteArray(), stop);
        });
}

Task<QVariant> OcrService::recognize(QByteArray file, std::stop_token stop) {
    const QImage picture = co_await inBackground([file] { return decodePicture(file); });
    const QList<OcrLine> lines = co_await readAnyWayUp(picture, stop);
    const auto unread = std::ranges::count_if(lines, &OcrLine::isUnread);
    co_return toMessage(withJoinedLines(lines)) +
        QVariantList(unread, QVariantMap{{"isUnread", true}});
}

Task<> OcrService::prepare() {
    try {
        co_await reader_.run([](OcrEngine &reader) { reader.prepare(); });
    } catch (const std::exception &) {}  // which `read` will report
}

/// Without short words in Latin, which scenery may look like.
static double lettersIn(const OcrLine &line) {
    static const QRegularExpression letters("[\\x{3000}-\\x{9FFF}\\p{Hangul}]|[A-Za-z]{4,}");
    double count = 0;
    for (const auto &match : letters.globalMatch(line.text)) count += match.capturedLength();
    return count;
}

/// How many letters are clear. Scenery and text on its side only look like a few.
static double clearLetters(const QList<OcrLine> &lines) {
    double letters = 0;
    for (const OcrLine &line : lines)
        if (line.confidence >= 0.8) letters += line.confidence * lettersIn(line);
    return letters;
}

/// Whether the text is so legible that the picture needn't be turned, which takes as long again for
/// each side. Up to three letters may seem clear upside down: いちご is ごらい.
static bool isUpright(const QList<OcrLine> &lines) {
    constexpr double enough = 11, fewest = 4;
    double letters = 0, sure = 0;
    for (const OcrLine &line : lines) {
        letters += lettersIn(line);
        sure += line.confidence * lettersIn(line);
    }
    return clearLetters(lines) >= enough || (letters >= fewest && sure >= 0.88 * letters);
}

/// Whether all text is in rows, which would be columns if the picture lay on its side.
static bool hasOnlyRows(const QList<OcrLine> &lines) {
    return !lines.isEmpty() && std::ranges::all_of(lines, [](const OcrLine &line) {
        return line.isUnread || (!line.column && line.box.width() > 1.5 * line.box.height());
    });
}

/// Not every photo that lies on its side has an orientation in its file.
Task<QList<OcrLine>> OcrService::readAnyWayUp(QImage picture, std::stop_token stop) {
    QList<OcrLine> best = co_await read(picture, stop, OcrMode::WithMeanings);
    for (const int angle : hasOnlyRows(best) ? QList{180} : QList{90, 270, 180}) {
        if (isUpright(best) || stop.stop_requested()) break;
        const QImage turned =
            co_await inBackground([=] { return picture.transformed(QTransform().rotate(angle)); });
        QList<OcrLine> lines;
        try {
            lines = co_await read(turned, stop, OcrMode::WithMeanings);
        } catch (const ChannelFailure &) {  // text on its side takes twice as long
            if (best.isEmpty()) throw;
        }
        if (clearLetters(lines) > clearLetters(best)) best = lines;
    }
    co_return best;
}

Task<QList<OcrLine>> OcrService::read(QImage picture, std::stop_token stop, OcrMode mode) {
    if (picture.isNull()) co_return {};
    try {
        co_return co_await reader_.run([=, end = end_.get_token(), timeLimit = timeLimit_](
                                           OcrEngine &reader) {
            const QDeadlineTimer limit(timeLimit);
            const auto lines = reader.read(
                picture,
                [&] { return limit.hasExpired() || stop.stop_requested() || end.stop_requested(); },
                mode);
            if (limit.hasExpired() && std::ranges::all_of(lines, &OcrLine::isUnread))
                throw ChannelFailure("ocr_timeout");
            return lines;
        });
    } catch (const ChannelFailure &) { throw; } catch (const JapaneseUnavailable &) {
        throw ChannelFailure("japanese_unavailable");
    } catch (const std::exception &) { unhandledFailure(std::current_exception()); }
    throw ChannelFailure("recognition_failed");
}

QVariantList toMessage(const QList<OcrLine> &lines) {
    QVariantList message;
    for (const OcrLine &line : lines)
        message += QVariantMap{{"text", line.text}, {"confidence", line.confidence},
            {"unclear", line.unclear}, {"goesOn", line.goesOn}};
    return message;
}
