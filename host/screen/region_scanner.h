#pragma once
#include "area_capture.h"
#include "game_reading.h"

/// Reads the game in the chosen area again and again, and tells each new text. As long as nothing
/// changes there it does nothing.
class RegionScanner : public QObject {
    Q_OBJECT
public:
    RegionScanner(AreaCapture &area, OcrService &reader) : area_(area), reader_(reader) {}
    void start(std::chrono::milliseconds interval) { scan(runs_.start(), interval).start(); }
    void stop() { runs_.start(); }

signals:
    /// Emitted with an error when the recognition stops.
    void read(const GameReading &reading);

private:
    Task<> scan(Run run, std::chrono::milliseconds interval);
    LatestOnly runs_;
    AreaCapture &area_;
    OcrService &reader_;
};
