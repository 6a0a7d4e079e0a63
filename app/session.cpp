#include "session.h"
#include "core/waiting.h"

static Task<> complete(QObject &owner, auto last) {
    co_await waitWithTimeout(owner, last.time, last.work());
}

/// Everything at the same time: a question is asked at once.
Task<> Session::finish() {
    std::vector<Task<>> all;
    all.reserve(last_.size());
    // by index, since a service that is created now may add more
    for (size_t i = 0; i < last_.size(); ++i) all.push_back(complete(*this, last_[i]));
    for (const Task<> &each : all) co_await each;
}
