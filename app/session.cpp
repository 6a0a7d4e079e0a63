#include "session.h"

using namespace std::chrono_literals;

static Task<> finishAll(QObject &, std::vector<std::function<Task<>()>> works) {
    for (const auto &work : works) {
        try {
            co_await work();
        } catch (const std::exception &) {
            // It stays for the next sign-in.
        }
    }
}

Task<> Session::finish() {
    const Task<> all = finishAll(*this, last_);
    for (auto left = 2000ms; !all.settled() && left > 0ms; left -= 50ms) co_await pause(*this, 50ms);
}
