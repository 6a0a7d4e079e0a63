#pragma once
#include "chosen_area.h"
#include "game_overlay.h"
#include "hot_keys.h"
#include "profile_capture.h"
#include "region_scanner.h"
#include "region_selector.h"

/// Reads the screen for the application: the learner chooses an area, its text is read while they play, and the words that the
/// application finds in it go on to the window above the game. Every instance of the application has channels of its own.
class GameOcrHostBridge : public QObject {
    Q_OBJECT
public:
    /// `app` are the channels of the main window's instance.
    GameOcrHostBridge(HostChannels &app, TextRecognition &reader, Preferences &preferences);

signals:
    /// Somebody wants to see the main window.
    void called();


private:
    using Arguments = QVariantMap;
    void serve(HostChannels &endpoint, bool overlay);
    void serveMain();

    // What the application asks for
    QVariant configure(const Arguments &look);
    QVariant start(const Arguments &arguments);
    void stop();
    Task<QVariant> selectRegion();
    Task<QVariant> captureImage();
    Task<QVariant> readImage(QByteArray file);
    Task<QVariant> readQrImage(QByteArray file);
    Task<QVariant> readHandwriting(QByteArray file);
    QVariant resetSession();
    QVariant imageForSequence(const Arguments &arguments) const;
    QVariant publishVocabulary(const Arguments &vocabulary);
    QVariant configureLiveAi(const Arguments &flags);
    QVariant configureProfileCapture(const Arguments &flags);
    QVariant passOn(const Arguments &action);
    QVariant selectTerm(const Arguments &arguments);
    QVariant enableShortcuts(const Arguments &arguments);
    void press(HotKeys::Key key);
    Task<QVariant> captureOnce();

    // What it hears
    void tell(const QVariantMap &event);
    QVariant tellState(std::optional<QString> source = {});
    QVariant tellResult(const char *status, const char *code, const QString &source = "screen", const GameReading &reading = {});
    QVariant tellReading(const GameReading &reading, const QString &source);
    void command(const char *action);

    GameOcrState state() const;
    /// The application reads by itself, with its assistant or a profile: it is asked to begin and to end that.
    bool isLeftToApp() const { return liveAiEnabled_ || profileActive_; }
    bool isReadByApp() const { return liveAiRunning_ || profileRunning_; }
    QRect usableArea() const;
    template <class T> Task<T> alone(Task<T> work);

    HostChannels &app_;
    TextRecognition &reader_;
    ChosenArea area_;
    HostChannels forOverlay_;
    Hired<ScreenCamera> camera_;
    RegionScanner scanner_{camera_, reader_};
    RegionSelector selector_{camera_};
    ProfileCapture profiles_{app_, camera_, reader_};
    GameOverlay overlay_{forOverlay_};

    GameOcrLook look_;
    bool running_ = false, busy_ = false, liveAiEnabled_ = false, liveAiRunning_ = false, profileActive_ = false, profileRunning_ = false;
    int generation_ = 0;
    GameOcrResult latest_;
    QImage latestPicture_;
    std::optional<GameVocabularySnapshot> vocabulary_;
    std::unique_ptr<HotKeys> hotKeys_;
};
