#pragma once
#include "area_capture.h"
#include "ocr_result.h"

/// Recognizes the game in the selected area continuously, and signals new text. Idle while the game
/// doesn't change.
class AreaScanner : public QObject {
    Q_OBJECT
public:
    AreaScanner(AreaCapture &capture, OcrService &reader) : capture_(capture), reader_(reader) {}
    void start(std::chrono::milliseconds interval) { scan(runs_.start(), interval).detach(); }
    void stop() { runs_.cancel(); }
    /// Whether the line may still be incomplete: many games show it letter by letter.
    bool isTextAppearing() const { return isTextAppearing_; }

signals:
    /// A line begins to appear, or is complete.
    void changed();
    /// Emitted with an error when the recognition stops.
    void read(const OcrResult &result);

private:
    Task<> scan(Run run, std::chrono::milliseconds interval);
    LatestOnly runs_;
    AreaCapture &capture_;
    bool isTextAppearing_ = false;
    OcrService &reader_;
};
