#pragma once
#include "idle_released_worker.h"
#include "native/host_channels.h"
#include "picture_reader/picture_reader.h"

/// Reads the text in pictures: one after another, in the background.
class OcrService : public QObject {
public:
    /// The application may ask for the lines of a picture's file. Nobody waits longer than this for
    /// a picture whose turn has come.
    explicit OcrService(
        HostChannels &channels, std::chrono::milliseconds longest = std::chrono::seconds(30));
    /// The lines of text in the order in which they are read, with guesses if they are wanted.
    Task<QList<OcrLine>> read(QImage picture, std::stop_token stop = {}, bool guesses = false);

private:
    Task<QVariant> recognize(QByteArray file);

    const std::chrono::milliseconds longest_;
    IdleReleasedWorker<OcrEngine> reader_;
    ScopedStopSource end_;
};

/// Lines as the application is told them.
QVariantList toMessage(const QList<OcrLine> &lines);
