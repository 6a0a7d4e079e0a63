#pragma once
#include "core/background.h"
#include "core/single_shot_timer.h"
#include "free_memory.h"

/// Runs jobs one after another on its own thread, with a worker object that is expensive to create
/// and keep. The worker is created on first use and released when idle.
template <class Worker>
class IdleReleasedWorker {
public:
    explicit IdleReleasedWorker(std::function<Worker *()> create) : create_(std::move(create)) {
        thread_.setMaxThreadCount(1);
        thread_.setExpiryTimeout(-1);  // some workers may not change their thread
    }
    ~IdleReleasedWorker() {
        thread_.clear();
        release();
    }

    template <class Work>
    Task<std::invoke_result_t<Work, Worker &>> run(Work work) {
        idle_.start();
        return inBackground(
            [this, work] {
                if (!worker_) worker_.reset(create_());
                return work(*worker_);
            },
            thread_);
    }

private:
    void release() {
        thread_.start([this] {
            worker_.reset();
            trimHeap();
        });
    }

    const std::function<Worker *()> create_;
    SingleShotTimer idle_{std::chrono::minutes(1), [this] { release(); }};
    std::unique_ptr<Worker> worker_;  // only accessed by its thread
    QThreadPool thread_;
};
