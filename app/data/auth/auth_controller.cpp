#include "auth_controller.h"
#include "config/env.h"
#include "core/http/stoppable_client.h"
#include "core/waiting.h"
#include "data/api/quelta_api_client.h"
#include "data/http/http_stack.h"
#include <QEventLoopLocker>
#include <QLoggingCategory>

using namespace std::chrono_literals;

Q_LOGGING_CATEGORY(sessionLog, "quelta.session", QtWarningMsg)

AuthController::AuthController(HttpStack &http, QueltaApiClient &api, AuthRepository &accounts)
    : http_(http), api_(api), accounts_(accounts) {}

void AuthController::set(AuthState next) {
    if (next.kind != AuthState::Authenticated || next.user.id != userId()) sessions_.cancel();
    if (next.kind == AuthState::Authenticated) formInUse = false;
    else next.user = state_.user;
    state_ = std::move(next);
    qCDebug(sessionLog,
        state_.kind == AuthState::Authenticated ? "Somebody is signed in" : "Nobody is signed in");
    emit changed();
}

/// Restores the session. An automatic sign-in stays in the state `Unknown` until it succeeds, since
/// the route guard would otherwise redirect to the sign-in and drop the requested page.
Task<> AuthController::boot() {
    if (const auto developer = Env::devAutoLogin()) {
        try {
            co_return co_await signIn(developer->email, developer->password);
        } catch (const std::exception &) {
            // fall back to the regular sign-in
        }
    }
    co_await loadSession();
    co_await retry();
}

/// Restores the stored session when the network is up, or when a proxy or captive portal that has
/// refused it lets the requests pass.
Task<> AuthController::retry() {
    if (std::exchange(retrying_, true)) co_return;
    for (auto delay = 5s; awaitsServer();) {
        co_await pause(*this, delay);
        // it may have been the server after all
        if (state_.expired) delay = std::min(2 * delay, 30s);
        if (!formInUse || state_.offline) co_await loadSession();
    }
    retrying_ = false;
}

bool AuthController::awaitsServer() const {
    return state_.kind == AuthState::Unauthenticated && http_.hasSession() && !lostSession();
}

void AuthController::onExpired(bool accountDeleted) {
    if (signingOut_) return;
    set({.kind = AuthState::Unauthenticated,
        .expired = !accountDeleted,
        .accountDeleted = accountDeleted,
        // a refusal of the server itself deletes the session
        .offline = http_.hasSession() && !isWithheld()});
    retry().detach();
}

bool AuthController::waitsForKeychain() const {
    return state_.kind == AuthState::Unknown && http_.isOpening();
}

void AuthController::continueWithoutKeychain() {
    http_.stopWaiting();
    // assigned directly, since `set` would discard the pending response
    state_.kind = AuthState::Unauthenticated;
    emit changed();
}

Task<> AuthController::loadSession() {
    // without a stored session the sign-in page opens at once, even offline
    if (!http_.hasSession()) co_return set({AuthState::Unauthenticated});
    const Run session = sessions_.running();
    for (int attempt = 1; attempt <= 3; ++attempt) {
        try {
            const AuthUserResponse user = co_await accounts_.me();
            if (session.superseded()) co_return;
            // by somebody else, perhaps
            const bool signingIn = formInUse || (signIn_ && !signIn_->settled());
            if (state_.kind != AuthState::Unauthenticated || !signingIn)
                co_return set({AuthState::Authenticated, user});
            state_.expired = state_.offline = false;
            state_.resumable = true;
            state_.user = user;
            emit changed();
            co_return;
        } catch (const std::exception &) {
            if (session.superseded()) co_return;
            state_.offline = http_.hasSession();  // the server hasn't refused it
            emit changed();
            if (state_.kind == AuthState::Unauthenticated) co_return;
        }
    }
    if (state_.kind != AuthState::Authenticated)
        set({.kind = AuthState::Unauthenticated, .offline = state_.offline});
}

Task<> AuthController::signIn(QString email, QString password, std::stop_token stop) {
    StoppableClient http(http_, stop);
    QueltaApiClient api(http);
    co_await enter(AuthRepository(api).login(email, password));
}

Task<> AuthController::signInWithGoogle(QString idToken, std::stop_token stop) {
    StoppableClient http(http_, stop);
    QueltaApiClient api(http);
    co_await enter(AuthRepository(api).googleSignIn(idToken));
}

Task<> AuthController::enter(Task<AuthUserResponse> signIn) {
    signIn_ = signIn;
    set({AuthState::Authenticated, co_await signIn});
}

Task<> AuthController::recordRequiredConsent() {
    const Run session = sessions_.running();
    co_await api_.accountController().consentTerms();
    const AuthUserResponse user = co_await accounts_.me();
    if (!session.superseded()) set({AuthState::Authenticated, user});
}

/// Only waits for `beforeSignOut`, not for the server. Fails if the next start may restore the
/// session.
Task<> AuthController::signOut(bool accountDeleted) {
    if (std::exchange(signingOut_, true)) co_return;
    const QEventLoopLocker running;
    emit changed();
    co_await http_.dontRestore();
    if (beforeSignOut) co_await beforeSignOut();
    const Task<> ended = notifyServer();
    std::exception_ptr failure;
    try {
        co_await http_.forgetSession();
    } catch (const std::exception &) { failure = std::current_exception(); }
    set({.kind = AuthState::Unauthenticated, .accountDeleted = accountDeleted});
    signingOut_ = false;
    if (!failure) co_return;
    try {
        co_await ended;  // then nobody can use what is still stored
    } catch (const std::exception &) { std::rethrow_exception(failure); }
}

/// The request keeps its cookies in memory, so the local session is deleted without waiting for it.
Task<> AuthController::notifyServer() {
    const QEventLoopLocker running;
    co_await accounts_.logout();
}
