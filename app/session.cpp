#include "session.h"

using namespace std::chrono_literals;

/// Nobody waits longer than the work may take. More may begin meanwhile.
Task<> Session::finish() {
    for (size_t i = 0; i < last_.size(); ++i) {
        auto [work, left] = last_[i];
        const Task<> last = work();
        for (; !last.settled() && left > 0ms; left -= 20ms) co_await pause(*this, 20ms);
    }
}
