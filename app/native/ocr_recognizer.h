#pragma once
#include "host_channels.h"

/// Has the host read the text in pictures.
class OcrRecognizer : public QObject {
public:
    explicit OcrRecognizer(HostChannels &host) : host_(host) {}
    /// The lines of text in the order in which they are read. There are none when nothing could be read.
    Task<QStringList> recognize(QByteArray image) {
        QStringList lines;
        try {
            const QVariant answer = co_await host_.invoke("quelta/ocr", "recognize", {{"bytes", image}});
            for (const QVariant &line : answer.toList()) lines += line.toMap()["text"].toString();
        } catch (const ChannelFailure &) {
        }
        lines.removeAll("");
        co_return lines;
    }

private:
    HostChannels &host_;
};
