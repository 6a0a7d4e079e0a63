#pragma once
#include "core/date_time.h"
#include "core/task.h"
#include "retry_unanswered.h"

/// Requests for an object that got no response. It may exist.
template <class Request>
struct LostCreation {
    Moment first, last;
    QList<Request> sent = {};  // also what `find` may have corrected
    /// Whether an object may be the one that was requested, and not an older one.
    bool mayBe(const DateTime &createdAt) const {
        const auto tolerance = std::chrono::minutes(5);  // of `momentNow` to the server's clock
        return createdAt.moment() > first - tolerance && createdAt.moment() < last + tolerance;
    }
};
template <class Request>
using LostCreations = QHash<QString, LostCreation<Request>>;  // by key

/// Creates an object on the server, with retries but exactly once. If a response got lost, the
/// object may exist: `find` looks for it before each retry, and before reporting an error that an
/// earlier attempt may have caused, such as a duplicate. `lost` has those of earlier calls, whose
/// failure the learner has seen: `find` also takes over what they have corrected since, so `key` is
/// what they can't correct. It compares the object with what was sent, as another device may have
/// created one like it.
template <class T, class Request>
Task<T> createIdempotently(const QObject &, LostCreations<Request> &lost, QString key,
    Request request, std::function<Task<T>()> make,
    std::function<Task<std::optional<T>>(LostCreation<Request>)> find) {
    const Moment start = momentNow();
    std::exception_ptr failure;
    for (int attempt = 1;; ++attempt) {
        const bool mayExist = lost.contains(key);
        try {
            if (const auto made = mayExist ? co_await find(lost[key]) : std::nullopt) {
                lost.remove(key);
                co_return *made;
            }
        } catch (const std::exception &) {
            const auto found = lost.find(key);
            if (found != lost.end() && mayBeDone(std::current_exception())) found->sent << request;
            rethrowAfter(failure);
        }
        if (failure && (apiFailureOf(failure) || attempt > 3)) std::rethrow_exception(failure);
        try {
            const T made = co_await make();
            lost.remove(key);
            co_return made;
        } catch (const std::exception &) { failure = std::current_exception(); }
        const auto answer = apiFailureOf(failure);
        // a gateway may have given up before the server
        if (!answer || answer->statusCode >= 500)
            lost[key] = {
                mayExist ? lost[key].first : start, momentNow(), lost[key].sent << request};
        if (answer && !mayExist) std::rethrow_exception(failure);
    }
}
