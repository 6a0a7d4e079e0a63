#include "extension_connect.h"
#include "core/waiting.h"
#include "data/auth/auth_controller.h"
#include "data/http/api_failure.h"
#include "data/repositories/retry_unanswered.h"

using namespace std::chrono_literals;

/// The request doesn't exist or has expired.
static bool isGone(std::exception_ptr failure) {
    return answered(failure, 404) || answered(failure, 410);
}

Task<> ExtensionConnect::load(Run) {
    try {
        show(co_await requests_.details(requestId_));
        expire(timers_.start()).detach();
    } catch (const std::exception &) {
        if (!isGone(std::current_exception())) throw;
        publish({.expired = true});
    }
}

void ExtensionConnect::show(const ExtensionAuthDetailsResponse &details) {
    using enum ExtensionAuthDetailsResponseStatus;
    expiresAt_ = details.expiresAt.moment();
    publish({.userCode = details.userCode,
        .account = auth_.state().user.email,
        .pending = details.status == pending,
        .approved = details.status == approved,
        .expired = details.status != approved && isOver()});
}

/// `QTimer` is limited to 24 days and may fire early.
Task<> ExtensionConnect::expire(Run) {
    while (!isOver())
        co_await pause(*this,
            std::min<std::chrono::milliseconds>(
                24h, std::chrono::ceil<std::chrono::milliseconds>(left())));
    change([](auto &state) { state.expired = !state.approved; });
}

void ExtensionConnect::approve() {
    if (!state_.pending || state_.expired || busy() || auth_.isSigningOut()) return;
    if (isOver()) return change([](auto &state) { state.expired = true; });
    askForApproval().detach();
}

Task<> ExtensionConnect::askForApproval() {
    change([](auto &state) { state.approvalFailed = false; });
    const auto failure = co_await failureOf(sendApproval());
    if (failure)
        change([&](auto &state) {
            state.approvalFailed = true;
            state.expired = state.expired || isGone(failure);
        });
}

Task<> ExtensionConnect::sendApproval() {
    show(co_await retryUnanswered(*this, [this] { return requests_.approve(requestId_); }));
}
