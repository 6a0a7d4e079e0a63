#pragma once
#include <QElapsedTimer>
#include <functional>

/// Milliseconds of the quickest of several runs.
inline double quickest(const std::function<void()> &run) {
    double best = 1e9;
    for (int i = 0; i < 9; ++i) {
        QElapsedTimer timer;
        timer.start();
        run();
        best = std::min(best, double(timer.nsecsElapsed()) / 1e6);
    }
    return best;
}
