#pragma once
#include "task.h"
#include <QThreadPool>

/// Does work on another thread, so that the screen goes on moving. The work must not touch what
/// others use.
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
