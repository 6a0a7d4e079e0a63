#pragma once
#include "host_channels.h"

struct RecognizedText {
    QStringList lines = {};  // in reading order
    QString unclear = {};    // characters that may be misread
};

/// Text recognition, which the host provides.
class OcrRecognizer : public QObject {
public:
    explicit OcrRecognizer(HostChannels &host) : host_(host) {}
    /// Throws if the host has no text recognition.
    Task<RecognizedText> recognize(QByteArray image, std::stop_token stop = {}) {
        const QVariant answer =
            co_await host_.invoke("quelta/ocr", "recognize", {{"bytes", image}}, stop);
        RecognizedText text;
        for (const QVariant &line : answer.toList()) {
            text.lines += line.toMap()["text"].toString();
            text.unclear += line.toMap()["unclear"].toString();
        }
        text.lines.removeAll("");
        co_return text;
    }

private:
    HostChannels &host_;
};
