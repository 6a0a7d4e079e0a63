#include "auth_controller.h"
#include "config/env.h"
#include "data/api/quelta_api_client.h"
#include "data/http/api_failure.h"
#include "data/http/http_stack.h"
#include <QLoggingCategory>

using namespace std::chrono_literals;

Q_LOGGING_CATEGORY(sessionLog, "quelta.session", QtWarningMsg)

AuthController::AuthController(HttpStack &http, QueltaApiClient &api, AuthRepository &accounts)
    : http_(http), api_(api), accounts_(accounts) {}

void AuthController::set(AuthState next) {
    if (next.kind != AuthState::Authenticated || next.user.id != userId()) sessions_.start();
    if (next.kind != AuthState::Authenticated) next.user = state_.user;
    state_ = std::move(next);
    qCDebug(sessionLog,
        state_.kind == AuthState::Authenticated ? "Somebody is signed in" : "Nobody is signed in");
    emit changed();
}

/// Whoever is signed in by themselves is never taken for signed out in between: the page that they
/// asked for would be forgotten.
Task<> AuthController::boot() {
    if (const auto developer = Env::devAutoLogin()) {
        try {
            co_return co_await signIn(developer->email, developer->password);
        } catch (const std::exception &) {
            // The developer signs in by hand.
        }
    }
    co_await loadSession();
    // the server couldn't be reached, as before the network is there
    while (state_.kind == AuthState::Unauthenticated && !state_.expired && http_.hasSession()) {
        co_await pause(*this, 5s);
        co_await loadSession();
    }
}

bool AuthController::waitsForKeychain() const {
    return state_.kind == AuthState::Unknown && http_.isOpening();
}

void AuthController::goOnWithoutKeychain() {
    http_.waitNoLonger();
    state_.kind = AuthState::Unauthenticated;  // what was asked of the server still counts
    emit changed();
}

Task<> AuthController::loadSession() {
    // nobody to ask for: the sign-in opens at once, without a network too
    if (!http_.hasSession()) co_return set({AuthState::Unauthenticated});
    const Run session = sessions_.running();
    for (int attempt = 1; attempt <= 3; ++attempt) {
        try {
            const AuthUserResponse user = co_await accounts_.me();
            if (!session.superseded()) set({AuthState::Authenticated, user});
            co_return;
        } catch (const std::exception &) {
            if (session.superseded()) co_return;
            state_.offline = unanswered(std::current_exception());
            emit changed();
            if (state_.kind == AuthState::Unauthenticated) co_return;
        }
    }
    if (state_.kind != AuthState::Authenticated)
        set({.kind = AuthState::Unauthenticated, .offline = state_.offline});
}

Task<> AuthController::signIn(QString email, QString password) {
    set({AuthState::Authenticated, co_await accounts_.login(email, password)});
}

Task<> AuthController::signInWithGoogle(QString idToken) {
    set({AuthState::Authenticated, co_await accounts_.googleSignIn(idToken)});
}

Task<> AuthController::recordRequiredConsent() {
    const Run session = sessions_.running();
    co_await api_.accountController().consentTerms();
    const AuthUserResponse user = co_await accounts_.me();
    if (!session.superseded()) set({AuthState::Authenticated, user});
}

/// The learner waits for nobody but the farewell.
Task<> AuthController::signOut() {
    if (std::exchange(signingOut_, true)) co_return;
    if (farewell) co_await waitWithTimeout(*this, 1min, farewell());
    tellServer().start();
    std::exception_ptr failure;
    try {
        co_await http_.forgetSession();
    } catch (const std::exception &) { failure = std::current_exception(); }
    set({AuthState::Unauthenticated});
    signingOut_ = false;
    if (failure) std::rethrow_exception(failure);
}

/// Takes the cookies along in memory: the session is forgotten on the disk before the server has
/// answered.
Task<> AuthController::tellServer() {
    try {
        co_await accounts_.logout();
    } catch (const std::exception &) {
        // Signing out works without a network too.
    }
}
