#pragma once
#include "game_reading.h"
#include "screen_camera.h"

/// Reads an area of the screen again and again, and tells each new text. As long as nothing changes
/// there it does nothing.
class RegionScanner : public QObject {
    Q_OBJECT
public:
    RegionScanner(IdleReleasedWorker<ScreenCapturer> &camera, OcrService &reader)
        : camera_(camera), reader_(reader) {}
    void start(const QRect &pixels, std::chrono::milliseconds interval) {
        scan(runs_.start(), pixels, interval).start();
    }
    void stop() { runs_.start(); }

signals:
    /// When the reading has failed, it goes on no longer.
    void read(const GameReading &reading);

private:
    Task<> scan(Run run, QRect pixels, std::chrono::milliseconds interval);
    Task<QImage> nextPicture(QRect pixels, QImage before);
    LatestOnly runs_;
    IdleReleasedWorker<ScreenCapturer> &camera_;
    OcrService &reader_;
};
