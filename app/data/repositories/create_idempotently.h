#pragma once
#include "core/task.h"
#include "data/http/api_failure.h"

/// Has the server make something, and no more than once. When its answer gets lost the thing may be
/// there all the same: `find` looks before anybody asks again, and before a refusal is believed,
/// which may be due to the first request.
template <class T>
Task<T> createIdempotently(
    const QObject &, std::function<Task<T>()> make, std::function<Task<std::optional<T>>()> find) {
    for (int attempt = 1;; ++attempt) {
        std::exception_ptr failure;
        try {
            co_return co_await make();
        } catch (const std::exception &) { failure = std::current_exception(); }
        const bool refused = apiFailureOf(failure).has_value();
        if (attempt == 1 && refused) std::rethrow_exception(failure);
        if (const auto made = co_await find()) co_return *made;
        if (attempt == 3 || refused) std::rethrow_exception(failure);
    }
}
