#include "session.h"

/// More work may begin meanwhile.
Task<> Session::finish() {
    for (size_t i = 0; i < last_.size(); ++i) {
        const LastWork last = last_[i];
        const bool finished = co_await waitAtMost(*this, last.time, last.work());
        if (!finished && last.tooLate) last.tooLate();
    }
}
