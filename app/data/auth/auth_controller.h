#pragma once
#include "data/repositories/auth_repository.h"

class HttpStack;
class QueltaApiClient;

/// Nobody knows yet, nobody, or the learner who is signed in.
struct AuthState {
    enum Kind { Unknown, Unauthenticated, Authenticated };
    Kind kind = Unknown;
    // who is signed in, or was last: their pages last a moment longer than the sign-in
    AuthUserResponse user = {};
    bool expired = false;  // the session ended by itself: the learner may come back
    bool offline = false;  // nobody answers who is signed in
};

/// Owns the learner's session on this device: restores it, establishes it and ends it.
class AuthController : public QObject {
    Q_OBJECT
public:
    AuthController(HttpStack &http, QueltaApiClient &api, AuthRepository &accounts);

    const AuthState &state() const { return state_; }
    /// The identifier of the signed-in learner, or an empty text.
    QString userId() const {
        return state_.kind == AuthState::Authenticated ? state_.user.id : QString();
    }
    bool isSigningOut() const { return signingOut_; }

    Task<> boot();
    /// Whether it is the keychain that knows who was signed in, and says nothing.
    bool waitsForKeychain() const;
    /// Opens the sign-in without the keychain's answer. Whoever was signed in is so again when it
    /// comes, unless somebody was faster.
    void goOnWithoutKeychain();
    /// Asks the server who is signed in. Whoever was signed in before stays so when nobody answers.
    Task<> loadSession();
    Task<> signIn(QString email, QString password);
    Task<> signInWithGoogle(QString idToken);
    Task<> recordRequiredConsent();
    Task<> signOut();
    /// Whether somebody was signed in, but the keychain didn't tell who.
    bool hasForgotten() const {
        return state_.expired && missesKeychain && state_.user.id.isEmpty();
    }
    /// The server refused to renew the session.
    void onExpired() { set({.kind = AuthState::Unauthenticated, .expired = !signingOut_}); }

    /// Finishes what still needs the session, such as ratings on their way. The sign-out waits for
    /// it.
    std::function<Task<>()> farewell = nullptr;

    /// Lets Google ask for an account. Nothing when the learner thinks better of it.
    std::function<Task<std::optional<QString>>()> askGoogle = nullptr;

    bool missesKeychain = false;  // it is locked or missing

signals:
    void changed();

private:
    void set(AuthState next);
    Task<> tellServer();

    HttpStack &http_;
    QueltaApiClient &api_;
    AuthRepository &accounts_;
    AuthState state_;
    LatestOnly sessions_;  // an answer that was asked for in an earlier session is dropped
    bool signingOut_ = false;
};
