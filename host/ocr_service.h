#pragma once
#include "core/scoped_stop_source.h"
#include "native/host_channels.h"
#include "native/idle_released_worker.h"
#include "picture_reader/picture_reader.h"

/// Text recognition in images, one at a time in the background.
class OcrService : public QObject {
public:
    /// Registers the recognition of image files for the application. `timeLimit` applies to each
    /// image and excludes its time in the queue.
    explicit OcrService(
        HostChannels &channels, std::chrono::milliseconds timeLimit = std::chrono::seconds(30));
    /// Loads the recognizer, which takes seconds on a busy machine, unless it is loaded.
    Task<> prepare();
    /// Returns the lines in reading order: those that it could read before the time limit.
    Task<QList<OcrLine>> read(
        QImage picture, std::stop_token stop = {}, OcrMode mode = OcrMode::Japanese);

private:
    Task<QVariant> recognize(QByteArray file, std::stop_token stop);
    Task<QList<OcrLine>> readAnyWayUp(QImage picture, std::stop_token stop);

    const std::chrono::milliseconds timeLimit_;
    IdleReleasedWorker<OcrEngine> reader_;
    ScopedStopSource end_;
};

/// Converts lines for the application.
QVariantList toMessage(const QList<OcrLine> &lines);
