#pragma once
#include "core/background.h"
#include "native/free_memory.h"

/// Something that takes much to make and to keep: it is made when there is work for it, does one
/// work after another in a thread of its own, and goes when nobody has needed it for a while.
template <class Worker>
class Hired : public QObject {
public:
    explicit Hired(std::function<Worker *()> hire) : hire_(std::move(hire)) {
        thread_.setMaxThreadCount(1);
    }
    ~Hired() override { thread_.clear(); }

    template <class Work>
    Task<std::invoke_result_t<Work, Worker &>> has(Work work) {
        letGo(uses_.start()).start();
        return inBackground(
            [this, work] {
                if (!worker_) worker_.reset(hire_());
                return work(*worker_);
            },
            thread_);
    }

private:
    Task<> letGo(Run) {
        co_await pause(*this, std::chrono::minutes(1));
        co_await inBackground(
            [this] {
                worker_.reset();
                returnFreeMemory();
            },
            thread_);
    }

    const std::function<Worker *()> hire_;
    Latest uses_;
    std::unique_ptr<Worker> worker_;  // touched by its thread only
    QThreadPool thread_;
};
