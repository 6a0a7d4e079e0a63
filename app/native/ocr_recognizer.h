#pragma once
#include "host_channels.h"

struct RecognizedText {
    QStringList lines = {};  // in reading order. Those of a text with several have line breaks
    QString unclear = {};    // characters that may be misread wherever they stand
    int unread = 0;          // number of further lines, for which there was no time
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
        QString clear;
        for (const QVariant &line : answer.toList()) {
            const QString letters = line.toMap()["text"].toString(),
                          unclear = line.toMap()["unclear"].toString();
            if (line.toMap()["goesOn"].toBool()) text.lines.last() += '\n' + letters;
            else text.lines += letters;
            text.unclear += unclear;
            text.unread += line.toMap()["isUnread"].toBool();
            for (const QChar letter : letters)
                if (!unclear.contains(letter)) clear += letter;
        }
        text.unclear.removeIf([&](QChar letter) { return clear.contains(letter); });
        text.lines.removeAll("");
        co_return text;
    }

private:
    HostChannels &host_;
};
