#pragma once
#include "core/task.h"

template <class T>
Task<> settle(QObject &, Task<T> task, TaskState<T> &outcome) {
    try {
        if constexpr (std::is_void_v<T>) {
            co_await task;
            outcome.value.emplace();
        } else outcome.value = co_await task;
    } catch (...) {  // including `Cancelled`
        outcome.failure = std::current_exception();
    }
}

/// Waits for a task and returns its result or throws its exception.
template <class T>
T resultOf(const Task<T> &task) {
    QObject owner;
    TaskState<T> outcome;
    settle(owner, task, outcome).detach();
    while (!outcome.settled()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    return outcome.get();
}
