#pragma once
#include "config/preferences.h"
#include "cookies.h"
#include "native/secure_store.h"

/// Keeps the cookies of the session as secrets across runs: one entry for each host, one for
/// cookies of whole domains, one that lists them. A locked keychain keeps what it should forget,
/// and even says that it forgot. So the preferences name the session that may come back.
class CookieJar : public QObject {
public:
    using Session = std::shared_ptr<Cookies>;

    CookieJar(SecureStore &secrets, Preferences &preferences);
    /// The present one. Whoever holds an earlier one can still talk to the server in its name, but
    /// nothing of that is kept.
    const Session &session() const { return session_; }
    /// There is a session, or an earlier run kept one.
    bool holdsSession() const;
    /// What an earlier run kept is there, or nobody waits for it any longer.
    Task<> opened();
    /// The keychain has yet to say what it keeps.
    bool isOpening() const { return loading_ && !loading_->settled(); }
    /// Goes on without an answer of the keychain. Should it come before somebody signs in, the
    /// session is there again.
    void waitNoLonger() { awaited_ = false; }
    Task<> save();
    /// Ends when the session can't come back. The keychain may take longer.
    Task<> forget();

private:
    Task<> load();
    Task<bool> remember();

    SecureStore &secrets_;
    Preferences &preferences_;
    Session session_ = std::make_shared<Cookies>();
    QString name_;                   // of the session, or empty when there is none
    QMap<QString, QString> stored_;  // what lies in the store, by entry
    std::optional<Task<>> loading_;
    bool read_ = false, awaited_ = true;
};
