#pragma once
#include "core/date_time.h"
#include "core/task.h"
#include "data/http/api_failure.h"
#include <QHash>
#include <functional>

/// Rethrows why a retry has failed, unless the earlier attempt may have succeeded.
[[noreturn]] inline void rethrowAfter(std::exception_ptr earlier) {
    const auto latest = std::current_exception();
    const bool isUnknown = unanswered(latest) || isFromPortal(latest);
    std::rethrow_exception(earlier && isUnknown && mayBeDone(earlier) ? earlier : latest);
}

/// Tells whether a change is still the newest one of its object. Repeating an older one would undo
/// what the learner has decided since.
class NewestChanges {
public:
    std::function<bool()> begin(const QString &object) {
        const int change = ++newest_[object];
        return [=, this] { return newest_.value(object) == change; };
    }

private:
    QHash<QString, int> newest_;
};

/// Retries a change once if no response arrives: the server may have made it already. Only for
/// requests that change nothing the second time. After a sleep of the computer there is no retry,
/// since the same may have been changed elsewhere.
template <class Send>
std::invoke_result_t<Send> retryUnanswered(
    const QObject &, Send send, std::function<bool()> isNewest = [] { return true; }) {
    const Moment sent = momentNow();
    std::exception_ptr lost;
    try {
        co_return co_await send();
    } catch (const std::exception &) { lost = std::current_exception(); }
    const bool isRecent = momentNow() - sent < std::chrono::minutes(2);
    if (!unanswered(lost) || !isRecent || !isNewest()) std::rethrow_exception(lost);
    try {
        co_return co_await send();
    } catch (const std::exception &) { rethrowAfter(lost); }
}

/// The same for a deletion, which the server refuses the second time.
template <class Send>
Task<> removeIdempotently(
    const QObject &owner, Send send, std::function<bool()> isNewest = [] { return true; }) {
    int attempts = 0;
    try {
        co_await retryUnanswered(
            owner,
            [&] {
                ++attempts;
                return send();
            },
            isNewest);
    } catch (const std::exception &) {
        if (attempts == 1 || !isNotFound(std::current_exception())) throw;
    }
}
