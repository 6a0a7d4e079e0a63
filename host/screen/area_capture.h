#pragma once
#include "native/idle_released_worker.h"
#include "resized_area.h"
#include "screen_capturer.h"
#include "selected_area.h"

/// Captures the game in the selected area. Excludes other windows, which may be private: those
/// above the game, and those below it after it was closed. Follows the game when it is moved or
/// resized.
class AreaCapture : public QObject {
    Q_OBJECT
public:
    AreaCapture(IdleReleasedWorker<ScreenCapturer> &capturer, SelectedArea &area)
        : capturer_(capturer), area_(area) {}
    /// Detects which program is visible in the area.
    Task<> findGame();
    /// Captures the game. Returns a null image if it hasn't changed since `before`, or if its
    /// window is gone.
    Task<QImage> capture(QImage before = {});
    /// Whether the window was gone at the last capture.
    bool isGameMissing() const { return isGameMissing_; }
    /// Whether no window was found in the area.
    bool isAreaEmpty() const { return isAreaEmpty_; }

signals:
    /// The window has disappeared or reappeared.
    void changed();

private:
    IdleReleasedWorker<ScreenCapturer> &capturer_;
    SelectedArea &area_;
    ResizedArea followed_;
    bool isGameMissing_ = false, isAreaEmpty_ = false;
};
