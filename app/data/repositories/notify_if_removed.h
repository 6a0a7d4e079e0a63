#pragma once
#include "core/task.h"
#include "data/http/api_failure.h"

/// Awaits a response about an object. If the server responds with 404, the repository signals its
/// removal.
template <class Repository, class T>
Task<T> notifyIfRemoved(Repository &repository, QString id, Task<T> answer) {
    try {
        co_return co_await answer;
    } catch (const std::exception &) {
        if (answered(std::current_exception(), 404)) emit repository.removed(id);
        throw;
    }
}
