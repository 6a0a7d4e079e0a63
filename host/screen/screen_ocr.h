#pragma once
#include "area_scanner.h"
#include "area_selector.h"
#include "core/scoped_stop_source.h"

/// Recognizes the selected screen area continuously, and runs one other operation at a time.
/// Rejected and cancelled ones throw a `ChannelFailure`.
class ScreenOcr : public QObject {
    Q_OBJECT
public:
    ScreenOcr(
        IdleReleasedWorker<ScreenCapturer> &capturer, OcrService &reader, Preferences &preferences);
    void start(std::chrono::milliseconds interval);
    /// Cancels everything.
    void stop();
    /// Continues with the area of the learner who has signed in.
    void open(const QString &learner);

    // For the screen area
    /// Returns nothing if it was cancelled.
    Task<std::optional<GameOcrRegion>> select(QString language);
    Task<OcrResult> readOnce();
    Task<QImage> capture();

    // For images of the learner
    Task<OcrResult> readImage(QByteArray file);
    /// Returns up to five possible texts, the most likely first.
    Task<QStringList> readHandwriting(QByteArray file);
    Task<QStringList> readQrCodes(QByteArray file);

    /// Also while it is interrupted, so that whoever doesn't want to wait can stop it.
    bool isRunning() const { return running_ || interrupted_; }
    /// Whether it goes on as soon as the screen layout is as before.
    bool isInterrupted() const { return interrupted_; }
    bool isBusy() const { return busy_; }
    /// Incremented at each start and stop.
    int generation() const { return generation_; }
    std::optional<GameOcrRegion> region() const { return area_.region(); }
    bool isGameMissing() const { return capture_.isGameMissing(); }
    bool isTextAppearing() const { return running_ && scanner_.isTextAppearing(); }

signals:
    void changed();
    void areaSelected();
    /// What only screen readers say.
    void told(const QString &text);
    /// New text, or an error that has stopped the recognition.
    void read(const OcrResult &result);

private:
    void resume();
    OcrResult check(const OcrResult &result);
    bool isBlind() const;
    const char *errorCode() const;
    void checkArea() const;
    template <class Begin> std::invoke_result_t<Begin, std::stop_token> runExclusively(Begin begin);
    Task<QImage> captureArea();
    Task<OcrResult> readArea(std::stop_token stop);
    Task<QList<OcrLine>> readWriting(QByteArray file, std::stop_token stop);

    IdleReleasedWorker<ScreenCapturer> &capturer_;
    OcrService &reader_;
    SelectedArea area_;
    AreaCapture capture_{capturer_, area_};
    AreaScanner scanner_{capture_, reader_};
    AreaSelector selector_{capturer_};
    bool running_ = false, busy_ = false;
    bool interrupted_ = false;  // by a change of the screen layout
    std::chrono::milliseconds interval_{};
    int generation_ = 0;
    std::unique_ptr<ScopedStopSource> work_ = std::make_unique<ScopedStopSource>();
};
