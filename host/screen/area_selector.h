#pragma once
#include "native/idle_released_worker.h"
#include "screen_capturer.h"
#include <QWindow>

/// Lets the learner select a screen area with the mouse or the keyboard.
class AreaSelector : public QObject {
public:
    explicit AreaSelector(IdleReleasedWorker<ScreenCapturer> &capturer) : capturer_(capturer) {}
    ~AreaSelector() override;
    /// Returns nothing if it was cancelled.
    Task<std::optional<QRect>> choose(QString language);
    void cancel() { finish({}); }

private:
    bool eventFilter(QObject *object, QEvent *event) override;
    void finish(std::optional<QRect> area);
    IdleReleasedWorker<ScreenCapturer> &capturer_;
    LatestOnly choices_;
    std::vector<std::unique_ptr<QWindow>> windows_;  // one per screen
    std::unique_ptr<Promise<std::optional<QRect>>> chosen_;
};
