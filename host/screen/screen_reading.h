#pragma once
#include "region_scanner.h"
#include "region_selector.h"

/// Reads the part of the screen that the learner chose, again and again, and does one other thing
/// at a time beside that. What it refuses or what is stopped ends with a `ChannelFailure`.
class ScreenReading : public QObject {
    Q_OBJECT
public:
    ScreenReading(
        IdleReleasedWorker<ScreenCapturer> &camera, OcrService &reader, Preferences &preferences);
    void start(std::chrono::milliseconds interval);
    /// Ends all that it does.
    void stop();

    // The part of the screen
    /// Nothing when the learner turned away.
    Task<std::optional<GameOcrRegion>> select(QString language);
    Task<GameReading> readOnce();
    Task<QImage> capture();

    // Pictures that the learner has
    Task<GameReading> readImage(QByteArray file);
    /// Up to five texts that somebody may have written, the likeliest first.
    Task<QStringList> readHandwriting(QByteArray file);
    Task<QStringList> readQrCodes(QByteArray file);

    bool isRunning() const { return running_; }
    bool isBusy() const { return busy_; }
    /// Grows whenever the reading begins or ends.
    int generation() const { return generation_; }
    std::optional<GameOcrRegion> region() const { return area_.region(); }
    bool isGameMissing() const { return capture_.isGameMissing(); }

signals:
    void changed();
    /// A new text of the screen, or why it can't be read any longer.
    void read(const GameReading &reading);

private:
    const GameReading &check(const GameReading &reading);
    const char *obstacle() const;
    void checkArea() const;
    template <class Begin> std::invoke_result_t<Begin, std::stop_token> alone(Begin begin);
    Task<QImage> captureArea();
    Task<GameReading> readArea(std::stop_token stop);
    Task<QList<OcrLine>> readWriting(QByteArray file, std::stop_token stop);

    IdleReleasedWorker<ScreenCapturer> &camera_;
    OcrService &reader_;
    ChosenArea area_;
    AreaCapture capture_{camera_, area_};
    RegionScanner scanner_{capture_, reader_};
    RegionSelector selector_{camera_};
    bool running_ = false, busy_ = false;
    int generation_ = 0;
    std::unique_ptr<ScopedStopSource> work_ = std::make_unique<ScopedStopSource>();
};
