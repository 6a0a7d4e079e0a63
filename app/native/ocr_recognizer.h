#pragma once
#include "host_channels.h"

/// Has the host read the text in pictures.
class OcrRecognizer : public QObject {
public:
    explicit OcrRecognizer(HostChannels &host) : host_(host) {}
    /// The lines of text in the order in which they are read. It fails when the host cannot read at
    /// all.
    Task<QStringList> recognize(QByteArray image) {
        const QVariant answer =
            co_await host_.invoke("quelta/ocr", "recognize", {{"bytes", image}});
        QStringList lines;
        for (const QVariant &line : answer.toList()) lines += line.toMap()["text"].toString();
        lines.removeAll("");
        co_return lines;
    }

private:
    HostChannels &host_;
};
