#pragma once
#include "core/task.h"
#include "data/http/api_failure.h"

/// Awaits a response about an object. If it is gone, the repository signals its removal.
template <class Repository, class T>
Task<T> notifyIfRemoved(Repository &repository, QString id, Task<T> answer) {
    try {
        co_return co_await answer;
    } catch (const std::exception &) {
        if (isNotFound(std::current_exception())) emit repository.removed(id);
        throw;
    }
}
