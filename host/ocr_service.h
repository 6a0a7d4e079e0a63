#pragma once
#include "idle_released_worker.h"
#include "native/host_channels.h"
#include "picture_reader/picture_reader.h"

/// Text recognition in images, one at a time in the background.
class OcrService : public QObject {
public:
    /// Registers the recognition of image files for the application. `longest` is the time limit
    /// per image, without the time in the queue.
    explicit OcrService(
        HostChannels &channels, std::chrono::milliseconds longest = std::chrono::seconds(30));
    /// Returns the lines in reading order. `guesses` includes unlikely results.
    Task<QList<OcrLine>> read(QImage picture, std::stop_token stop = {}, bool guesses = false);

private:
    Task<QVariant> recognize(QByteArray file);

    const std::chrono::milliseconds longest_;
    IdleReleasedWorker<OcrEngine> reader_;
    ScopedStopSource end_;
};

/// Converts lines for the application.
QVariantList toMessage(const QList<OcrLine> &lines);
