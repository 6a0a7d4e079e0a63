#pragma once
#include "capture_profile.h"
#include "core/task.h"
#include <QImage>

class GameOcrBridge;

struct GamePreview {
    QImage picture = {};                   // scaled down
    QList<GameProfileRegion> places = {};  // of the whole target, and of the regions in it
};

/// Converts a failure to an error code.
QString profileCodeOf(std::exception_ptr failure);

/// Window capture by the host.
class GameProfileBridge : public QObject {
public:
    explicit GameProfileBridge(GameOcrBridge &host) : host_(host) {}
    /// Tells the host whether a profile is active and running, so that shortcuts and overlay
    /// control it.
    void configure(bool active, bool running);
    /// Some desktops hide a part of the windows.
    bool seesAllWindows() const;
    /// The current windows and screens.
    Task<QList<GameProfileTarget>> targets();
    /// Captures regions in order. `before` has the previous keys: images of unchanged regions are
    /// omitted.
    Task<QList<GameProfileFrame>> capture(
        QString targetId, QList<CaptureRegion> regions, QVariantMap before);
    /// Captures a whole window or screen, and finds these regions in it.
    Task<GamePreview> preview(GameProfileTarget target, QList<CaptureRegion> regions);
    /// Loads the recognition, which may take longer than a line is shown.
    Task<> prepare();
    /// Recognizes text in an image locally.
    Task<SeenText> textIn(QByteArray picture);

private:
    GameOcrBridge &host_;
};
