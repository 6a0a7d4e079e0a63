#pragma once
#include "core/task.h"
#include "data/http/api_failure.h"

/// Has the server make something, and no more than once. When its answer gets lost the thing may be
/// there all the same: `find` looks before anybody asks again.
template <class T>
Task<T> makeOnce(
    const QObject &, std::function<Task<T>()> make, std::function<Task<std::optional<T>>()> find) {
    for (int attempt = 1;; ++attempt) {
        try {
            co_return co_await make();
        } catch (const std::exception &) {
            if (attempt == 3 || apiFailureOf(std::current_exception())) throw;
        }
        const auto made = co_await find();
        if (made) co_return *made;
    }
}
