#pragma once
#include "data/repositories/auth_repository.h"

class HttpStack;
class QueltaApiClient;

/// `Unknown` until the stored session was checked.
struct AuthState {
    enum Kind { Unknown, Unauthenticated, Authenticated };
    Kind kind = Unknown;
    // the current or previous user, since pages outlive the session for a moment
    AuthUserResponse user = {};
    // the server, or a captive portal, refuses the session; the same user may sign in again
    bool expired = false;
    bool accountDeleted = false;
    // the server can't be reached, or is out of order, or a captive portal responds in its place
    bool offline = false;
    // the stored session is valid, but somebody uses the form
    bool resumable = false;
};

/// Restores, starts and ends the session on this device.
class AuthController : public QObject {
    Q_OBJECT
public:
    AuthController(HttpStack &http, QueltaApiClient &api, AuthRepository &accounts);

    const AuthState &state() const { return state_; }
    /// The ID of the signed-in user, or empty.
    QString userId() const {
        return state_.kind == AuthState::Authenticated ? state_.user.id : QString();
    }
    bool isSigningOut() const { return signingOut_; }
    /// Cancels a coroutine with this argument when the user signs out. Its next request would
    /// otherwise be sent for whoever signs in afterwards.
    Run session() const { return sessions_.running(); }

    Task<> boot();
    /// Whether the state is `Unknown` because the keychain hasn't responded.
    bool waitsForKeychain() const;
    /// Opens the sign-in page without waiting for the keychain. If it responds before somebody
    /// uses that page, the session is restored.
    void continueWithoutKeychain();
    /// Verifies the session with the server. If that is unreachable, a signed-in user stays signed
    /// in.
    Task<> loadSession();
    /// Restores the stored session although the form is in use.
    Task<> resume() {
        formInUse = false;
        return loadSession();
    }
    /// `stop` cancels the sign-in when its page closes: somebody else may use the next one.
    Task<> signIn(QString email, QString password, std::stop_token stop = {});
    Task<> signInWithGoogle(QString idToken, std::stop_token stop);
    Task<> recordRequiredConsent();
    /// Closes the pages at once, and the next start asks for a sign-in, however long the rest
    /// takes. It continues without a window, and nothing leads back. The sign-in page tells if the
    /// account is deleted.
    Task<> signOut(bool accountDeleted = false);
    /// Whether a session existed, but its user is unknown because of the locked keychain.
    bool lostSession() const { return state_.expired && isWithheld(); }
    /// Whether the stored session is restored once the server can be reached.
    bool awaitsServer() const;
    /// Called when the server refuses to refresh the session.
    void onExpired(bool accountDeleted);

    /// Completes work that needs the session, such as sending ratings. Delays the sign-out.
    std::function<Task<>()> beforeSignOut = nullptr;

    /// Signs in with Google in the browser and returns the ID token, or nothing if the user
    /// cancels.
    std::function<Task<std::optional<QString>>()> askGoogle = nullptr;

    bool keychainUnavailable = false;  // locked or missing
    // somebody has typed into the sign-in or another form beside it, perhaps not the learner of the
    // stored session: that is only restored when asked for
    bool formInUse = false;

signals:
    void changed();

private:
    /// Whether the keychain withholds the stored session, so that the server refuses all requests.
    bool isWithheld() const { return keychainUnavailable && state_.user.id.isEmpty(); }
    void set(AuthState next);
    Task<> retry();
    Task<> enter(Task<AuthUserResponse> signIn);
    Task<> notifyServer();

    HttpStack &http_;
    QueltaApiClient &api_;
    AuthRepository &accounts_;
    AuthState state_;
    LatestOnly sessions_;  // discards responses to requests of an earlier session
    std::optional<Task<AuthUserResponse>> signIn_;
    bool signingOut_ = false, retrying_ = false;
};
