#pragma once
#include "core/task.h"
#include "data/http/api_failure.h"

/// Retries a change once if no response arrives: the server may have made it already. Only for
/// requests that change nothing the second time.
template <class Send>
std::invoke_result_t<Send> retryUnanswered(const QObject &, Send send) {
    try {
        co_return co_await send();
    } catch (const std::exception &) {
        if (!unanswered(std::current_exception())) throw;
    }
    co_return co_await send();
}

/// The same for a deletion, which the server refuses the second time.
template <class Send> Task<> removeIdempotently(const QObject &owner, Send send) {
    int attempts = 0;
    try {
        co_await retryUnanswered(owner, [&] {
            ++attempts;
            return send();
        });
    } catch (const std::exception &) {
        if (attempts == 1 || !answered(std::current_exception(), 404)) throw;
    }
}
