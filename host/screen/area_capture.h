#pragma once
#include "selected_area.h"
#include "host/idle_released_worker.h"
#include "screen_capturer.h"

/// Takes pictures of the game in the chosen area. What else lies there, such as a message above the
/// game, or below it once it has closed, is nobody's business.
class AreaCapture : public QObject {
    Q_OBJECT
public:
    AreaCapture(IdleReleasedWorker<ScreenCapturer> &capturer, SelectedArea &area)
        : capturer_(capturer), area_(area) {}
    /// Finds out which program the learner sees in the area.
    Task<> findGame();
    /// How the game looks now. Nothing when it looks as before, or its window is gone.
    Task<QImage> capture(QImage before = {});
    /// Its window was gone when it was looked at last.
    bool isGameMissing() const { return isGameMissing_; }

signals:
    /// Its window has gone, or is back.
    void changed();

private:
    IdleReleasedWorker<ScreenCapturer> &capturer_;
    SelectedArea &area_;
    bool isGameMissing_ = false;
};
