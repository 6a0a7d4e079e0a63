#pragma once
#include "core/background.h"
#include "native/free_memory.h"

/// Runs jobs one after another on its own thread, with a worker object that is expensive to create
/// and keep. The worker is created on first use and released when idle.
template <class Worker>
class IdleReleasedWorker : public QObject {
public:
    explicit IdleReleasedWorker(std::function<Worker *()> create) : create_(std::move(create)) {
        thread_.setMaxThreadCount(1);
    }
    ~IdleReleasedWorker() override { thread_.clear(); }

    template <class Work>
    Task<std::invoke_result_t<Work, Worker &>> run(Work work) {
        releaseWhenIdle(uses_.start()).detach();
        return inBackground(
            [this, work] {
                if (!worker_) worker_.reset(create_());
                return work(*worker_);
            },
            thread_);
    }

private:
    Task<> releaseWhenIdle(Run) {
        co_await pause(*this, std::chrono::minutes(1));
        co_await inBackground(
            [this] {
                worker_.reset();
                trimHeap();
            },
            thread_);
    }

    const std::function<Worker *()> create_;
    LatestOnly uses_;
    std::unique_ptr<Worker> worker_;  // only accessed by its thread
    QThreadPool thread_;
};
