#pragma once
#include "game_ocr_events.h"
#include "game_overlay.h"
#include "hot_keys.h"
#include "profile_capture.h"
#include "screen_ocr.h"

/// Text recognition on the screen: selection of an area, continuous recognition, and the overlay
/// with the words that the application finds. Each instance of the application has its own
/// channels.
class GameOcrHostBridge : public QObject {
    Q_OBJECT
public:
    /// `app` belongs to the main window.
    GameOcrHostBridge(HostChannels &app, OcrService &reader, Preferences &preferences);
    /// Stops the recognition and closes the overlay when this window is closed.
    void endWith(const QWindow &mainWindow);

signals:
    /// A request to show the main window.
    void called();
    /// What only screen readers say.
    void told(const QString &text);

private:
    using Arguments = QVariantMap;
    void registerMethods(HostChannels &endpoint);
    void registerSharedMethods();

    QVariant start(const Arguments &arguments);
    Task<QVariant> selectRegion();
    Task<QVariant> captureImage();
    Task<QVariant> readImage(Arguments picture);
    QVariant requestPermission();
    QVariant showOverlay();
    QVariant enableShortcuts(const Arguments &arguments);
    Task<> press(HotKeys::Key key);

    // The application can also control the recognition itself, with a language model or a game
    // profile. Then commands are forwarded to it
    QVariant configureLiveAi(const Arguments &flags);
    QVariant configureProfileCapture(const Arguments &flags);
    QVariant resetSession();
    bool isLeftToApp() const { return liveAiEnabled_ || profileActive_; }
    bool isReadByApp() const { return liveAiRunning_ || profileRunning_; }
    GameOcrState state() const;

    HostChannels &app_;
    HostChannels forOverlay_;
    GameOcrEvents events_{app_, forOverlay_, [this] { return state(); }};
    IdleReleasedWorker<ScreenCapturer> capturer_;
    ScreenOcr ocr_;
    ProfileCapture profiles_;
    GameOverlay overlay_{forOverlay_};
    std::unique_ptr<HotKeys> hotKeys_;
    bool liveAiEnabled_ = false, liveAiRunning_ = false, profileActive_ = false,
         profileRunning_ = false;
    int runsOfApp_ = 0;
};
