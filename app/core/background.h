#pragma once
#include "task.h"
#include <QThreadPool>

/// Runs a function in a thread pool. It must not access data of other threads.
template <class Work, class Result = std::invoke_result_t<Work>>
Task<Result> inBackground(Work work, QThreadPool &threads = *QThreadPool::globalInstance()) {
    const auto answer = std::make_shared<Promise<Result>>();
    threads.start([answer, work] {
        try {
            if constexpr (std::is_void_v<Result>) work(), answer->set({});
            else answer->set(work());
        } catch (const std::exception &) { answer->fail(std::current_exception()); }
    });
    return answer->wait();
}
