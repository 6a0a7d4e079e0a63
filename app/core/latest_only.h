#pragma once
#include <memory>

/// Cancels the previous run of an operation when a new one starts.
class LatestOnly {
public:
    /// A coroutine with this argument is cancelled when a newer run starts.
    class Run {
        friend LatestOnly;
        Run(std::shared_ptr<int> newest) : newest_(std::move(newest)), number_(*newest_) {}
        std::shared_ptr<int> newest_;
        int number_;

    public:
        bool superseded() const { return *newest_ != number_; }
    };
    [[nodiscard]] Run start() {
        cancel();
        return running();
    }
    void cancel() { ++*newest_; }
    Run running() const { return newest_; }

private:
    std::shared_ptr<int> newest_ = std::make_shared<int>(0);
};
using Run = LatestOnly::Run;
