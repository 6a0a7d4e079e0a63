#pragma once
#include <QTimer>

/// Calls a function once, a while after `start`. To debounce, start it again at each change; to
/// throttle, only if it isn't active.
class SingleShotTimer : public QTimer {
public:
    SingleShotTimer(std::chrono::milliseconds wait, auto call) {
        setSingleShot(true);
        setInterval(wait);
        callOnTimeout(call);
    }
    /// `start` gets the time.
    explicit SingleShotTimer(auto call) : SingleShotTimer({}, call) {}
};
