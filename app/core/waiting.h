#pragma once
#include "task.h"
#include <stop_token>

/// Upper limit, since `QTimer` counts milliseconds in an `int`.
constexpr std::chrono::milliseconds maxTimerInterval = std::chrono::hours(24 * 20);

/// Waits for `time`. Returns false if it was stopped early.
Task<bool> pause(QObject &owner, std::chrono::milliseconds time, std::stop_token stop = {});

/// Waits until `work` has completed, but at most for `time`. Returns false if it is still running:
/// it continues in the background.
template <class T>
Task<bool> waitWithTimeout(
    QObject &owner, std::chrono::milliseconds time, Task<T> work, std::stop_token stop = {}) {
    std::stop_source over;
    const std::stop_callback stopped(stop, [over]() mutable { over.request_stop(); });
    work.whenSettled([over]() mutable { over.request_stop(); });
    if (!over.stop_requested()) co_await pause(owner, time, over.get_token());
    co_return work.settled();
}

/// Waits until the condition `holds`, which is checked after each signal.
template <class Sender, class Signal>
Task<> until(Sender &sender, Signal signal, std::function<bool()> holds) {
    while (!holds()) {
        auto told = std::make_shared<Promise<void>>();
        const Task<> next = told->wait();
        // Only the connection holds the promise, so that destroying the sender cancels the task.
        QObject::connect(
            &sender, signal, &sender, [told = std::move(told)] { told->set({}); },
            Qt::SingleShotConnection);
        co_await next;
    }
}
