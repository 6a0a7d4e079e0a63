#pragma once
#include "host_channels.h"

/// Text recognition, which the host provides.
class OcrRecognizer : public QObject {
public:
    explicit OcrRecognizer(HostChannels &host) : host_(host) {}
    /// Returns the lines in reading order. Throws if the host has no text recognition.
    Task<QStringList> recognize(QByteArray image, std::stop_token stop = {}) {
        const QVariant answer =
            co_await host_.invoke("quelta/ocr", "recognize", {{"bytes", image}}, stop);
        QStringList lines;
        for (const QVariant &line : answer.toList()) lines += line.toMap()["text"].toString();
        lines.removeAll("");
        co_return lines;
    }

private:
    HostChannels &host_;
};
