#pragma once
#include "core/task.h"
#include "data/http/api_failure.h"

/// What the server says of one thing. When it no longer knows it, the repository tells everybody
/// that the thing was removed.
template <class Repository, class T>
Task<T> notifyIfRemoved(Repository &repository, QString id, Task<T> answer) {
    try {
        co_return co_await answer;
    } catch (const std::exception &) {
        if (answered(std::current_exception(), 404)) emit repository.removed(id);
        throw;
    }
}
