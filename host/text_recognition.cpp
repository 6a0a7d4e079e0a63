#include "text_recognition.h"
#include "core/late_library.h"
#include "core/picture.h"
#include <QDeadlineTimer>

TextRecognition::TextRecognition(HostChannels &channels, std::chrono::milliseconds longest)
    : longest_(longest), reader_([] {
          return functionOf<PictureReader *()>("picture_reader", "hirePictureReader")();
      }) {
    channels.serve("quelta/ocr", "recognize", [this](const QVariantMap &arguments) {
        return recognize(arguments["bytes"].toByteArray());
    });
}

Task<QVariant> TextRecognition::recognize(QByteArray file) {
    const QImage picture = co_await inBackground([file] { return decodePicture(file); });
    co_return toMessage(co_await read(picture));
}

Task<QList<ReadLine>> TextRecognition::read(QImage picture, std::stop_token stop, bool guesses) {
    if (picture.isNull()) co_return {};
    try {
        co_return co_await reader_.has([=, end = end_.get_token(), longest = longest_](
                                           PictureReader &reader) {
            const QDeadlineTimer limit(longest);
            const auto lines = reader.read(
                picture,
                [&] { return limit.hasExpired() || stop.stop_requested() || end.stop_requested(); },
                guesses);
            if (limit.hasExpired()) throw ChannelFailure("ocr_timeout");
            return lines;
        });
    } catch (const ChannelFailure &) { throw; } catch (const std::exception &) {
        unhandledFailure(std::current_exception());
    }
    throw ChannelFailure("recognition_failed");
}

QVariantList toMessage(const QList<ReadLine> &lines) {
    QVariantList message;
    for (const ReadLine &line : lines)
        message += QVariantMap{{"text", line.text}, {"confidence", line.confidence}};
    return message;
}
