#pragma once
#include "capture_profile.h"
#include "core/task.h"
#include <QImage>

class GameOcrBridge;

/// The code of whatever went wrong while a game was read.
QString profileCodeOf(std::exception_ptr failure);

/// What the host sees of the windows of games.
class GameProfileBridge : public QObject {
public:
    explicit GameProfileBridge(GameOcrBridge &host) : host_(host) {}
    /// Tells whether a profile is chosen and read, so that the keys and the small window above the
    /// game begin and end that.
    void configure(bool active, bool running);
    /// Some desktops show only a part of their windows.
    bool seesAllWindows() const;
    /// The windows and screens that are there now.
    Task<QList<GameProfileTarget>> targets();
    /// How these regions look now, in their order. What still looks as before, told by its key,
    /// comes without its picture.
    Task<QList<GameProfileFrame>> capture(
        QString targetId, QList<CaptureRegion> regions, QVariantMap before);
    /// How a whole window or screen looks now.
    Task<QImage> preview(GameProfileTarget target);
    /// Reads a picture on this device.
    Task<QString> textIn(QByteArray picture);

private:
    GameOcrBridge &host_;
};
