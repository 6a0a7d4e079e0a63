#include "text_recognition.h"
#include "core/late_library.h"
#include "native/picture.h"

TextRecognition::TextRecognition(HostChannels &channels) : reader_([] { return functionOf<PictureReader *()>("picture_reader", "hirePictureReader")(); }) {
    channels.serve("quelta/ocr", "recognize", [this](const QVariantMap &arguments) { return recognize(arguments["bytes"].toByteArray()); });
}

Task<QVariant> TextRecognition::recognize(QByteArray file) {
    QVariantList lines;
    for (const ReadLine &line : co_await read(co_await inBackground([file] { return decodePicture(file); })))
        lines += QVariantMap{{"text", line.text}, {"confidence", line.confidence}};
    co_return lines;
}

Task<QList<ReadLine>> TextRecognition::read(QImage picture) {
    if (picture.isNull()) co_return {};
    try {
        co_return co_await reader_.has([picture, end = end_.get_token()](PictureReader &reader) { return reader.read(picture, end); });
    } catch (const std::exception &) {
        unhandledFailure(std::current_exception());
    }
    throw ChannelFailure("recognition_failed");
}
