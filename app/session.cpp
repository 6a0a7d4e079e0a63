#include "session.h"

Task<> Session::finish() {
    for (const auto &work : last_) {
        try {
            co_await work();
        } catch (const std::exception &) {
            // It stays for the next sign-in.
        }
    }
}
