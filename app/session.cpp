#include "session.h"

/// by index, since running work may add more
Task<> Session::finish() {
    for (size_t i = 0; i < last_.size(); ++i) {
        const SignOutWork last = last_[i];
        const bool finished = co_await waitWithTimeout(*this, last.time, last.work());
        if (!finished && last.onTimeout) last.onTimeout();
    }
}
