#include "session.h"

/// More work may begin meanwhile.
Task<> Session::finish() {
    for (size_t i = 0; i < last_.size(); ++i) {
        const LastWork last = last_[i];
        const Task<> work = last.work();
        co_await waitAtMost(*this, last.time, work);
        if (!work.settled() && last.tooLate) last.tooLate();
    }
}
