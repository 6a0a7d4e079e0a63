#pragma once
#include "game_ocr_events.h"
#include "game_overlay.h"
#include "hot_keys.h"
#include "profile_capture.h"
#include "screen_reading.h"

/// Reads the screen for the application: the learner chooses an area, its text is read while they
/// play, and the words that the application finds in it go on to the window above the game. Every
/// instance of the application has channels of its own.
class GameOcrHostBridge : public QObject {
    Q_OBJECT
public:
    /// `app` are the channels of the main window's instance.
    GameOcrHostBridge(HostChannels &app, OcrService &reader, Preferences &preferences);
    /// Nothing is read, and nothing stands above the game, once this window has closed.
    void endWith(const QWindow &mainWindow);

signals:
    /// Somebody wants to see the main window.
    void called();

private:
    using Arguments = QVariantMap;
    void serve(HostChannels &endpoint);
    void serveEach();

    QVariant start(const Arguments &arguments);
    Task<QVariant> selectRegion();
    Task<QVariant> captureImage();
    Task<QVariant> readImage(Arguments picture);
    QVariant requestPermission();
    QVariant showOverlay();
    QVariant enableShortcuts(const Arguments &arguments);
    Task<> press(HotKeys::Key key);

    // The application may also read by itself, with its assistant or a profile: it is asked to
    // begin and to end that
    QVariant configureLiveAi(const Arguments &flags);
    QVariant configureProfileCapture(const Arguments &flags);
    QVariant resetSession();
    bool isLeftToApp() const { return liveAiEnabled_ || profileActive_; }
    bool isReadByApp() const { return liveAiRunning_ || profileRunning_; }
    GameOcrState state() const;

    HostChannels &app_;
    HostChannels forOverlay_;
    GameOcrEvents events_{app_, forOverlay_, [this] { return state(); }};
    IdleReleasedWorker<ScreenCapturer> camera_;
    ScreenReading reading_;
    ProfileCapture profiles_;
    GameOverlay overlay_{forOverlay_};
    std::unique_ptr<HotKeys> hotKeys_;
    bool liveAiEnabled_ = false, liveAiRunning_ = false, profileActive_ = false,
         profileRunning_ = false;
    int runsOfApp_ = 0;
};
