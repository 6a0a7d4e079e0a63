#include "text_recognition.h"
#include "core/background.h"
#include "core/late_library.h"
#include "native/picture.h"
#include "picture_reader/picture_reader.h"
#include <malloc.h>

using namespace std::chrono_literals;

TextRecognition::TextRecognition(HostChannels &channels) {
    worker_.setMaxThreadCount(1);
    channels.serve("quelta/ocr", "recognize", [this](const QVariantMap &arguments) { return recognize(arguments["bytes"].toByteArray()); });
}

TextRecognition::~TextRecognition() {
    end_.request_stop();
    worker_.clear();
}

Task<QVariant> TextRecognition::recognize(QByteArray file) {
    letGo(uses_.start()).start();
    try {
        co_return co_await inBackground([this, file] { return read(file); }, worker_);
    } catch (const std::exception &) {
        unhandledFailure(std::current_exception());
    }
    throw ChannelFailure("recognition_failed");
}

/// A reader that nobody has used for a while is not worth its memory.
Task<> TextRecognition::letGo(Run) {
    co_await pause(*this, 1min);
    co_await inBackground([this] {
        reader_.reset();
        malloc_trim(0);  // or the system would get back less than half of it
    }, worker_);
}

QVariantList TextRecognition::read(const QByteArray &file) {
    const QImage picture = decodePicture(file);
    if (picture.isNull()) return {};
    if (!reader_) reader_.reset(functionOf<PictureReader *()>("picture_reader", "hirePictureReader")());
    QVariantList lines;
    for (const auto &[text, confidence] : reader_->read(picture, end_.get_token())) lines += QVariantMap{{"text", text}, {"confidence", confidence}};
    return lines;
}
