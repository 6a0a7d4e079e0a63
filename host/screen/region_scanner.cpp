/*
 * Captures an area at intervals and recognizes it when its picture differs, until a reading fails
 * or an exception is reported as "capture_failed".
 */
#include "region_scanner.h"
#include "domain/game_ocr/text_change_detector.h"

Task<> RegionScanner::scan(Run, QRect pixels, std::chrono::milliseconds interval) {
    GameReading last;
    TextChangeDetector news;
    try {
        while (!last.hasFailed()) {
            const Task<bool> next = pause(*this, interval);
            const QImage picture = co_await nextPicture(pixels, last.picture);
            if (!picture.isNull()) last = co_await readGame(reader_, picture);
            // Without a new picture, `last` is still the former reading, and the detector decides
            // whether to tell it now. Failures bypass the detector.
            if (picture.isNull() ? news.isNewAtRest() : last.hasFailed() || news.isNew(last.text()))
                emit read(last);
            co_await next;
        }
        co_return;
    } catch (const std::exception &) { unhandledFailure(std::current_exception()); }
    emit read({"capture_failed"});
}

/// Nothing as long as the area looks as it did before.
Task<QImage> RegionScanner::nextPicture(QRect pixels, QImage before) {
    return camera_.run([=](ScreenCapturer &camera) {
        if (!before.isNull() && !camera.hasDrawn(pixels)) return QImage();
        const QImage now = camera.capture(pixels);
        // Something may have been drawn without changing any pixel, which needs no recognition.
        return now == before ? QImage() : now;
    });
}
