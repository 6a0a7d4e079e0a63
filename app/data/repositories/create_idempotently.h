#pragma once
#include "core/task.h"
#include "data/http/api_failure.h"

/// Creates an object on the server exactly once. If a response got lost, the object may exist:
/// `find` looks for it before each retry, and before reporting an error that the first attempt may
/// have caused, such as a duplicate.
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
