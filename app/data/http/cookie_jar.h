#pragma once
#include "config/preferences.h"
#include "cookies.h"
#include "native/secure_store.h"

/// Stores the cookies of the session in the keychain: one entry for each host, one for domain
/// cookies, and an index. A locked keychain can't delete entries, and may even pretend that it did.
/// So a file contains the name of the valid session. It is not in the preferences, since a sign-out
/// must last although the disk is full.
class CookieJar : public QObject {
public:
    using Session = std::shared_ptr<Cookies>;

    CookieJar(SecureStore &secrets, const Preferences &preferences, const QString &folder);
    /// The current session. Requests of an earlier one may still use its cookies, which are no
    /// longer stored.
    const Session &session() const { return session_; }
    /// Starts a new session. Late responses to requests of the previous one don't change it.
    const Session &begin();
    /// Whether there is a session, in memory or stored.
    bool holdsSession() const;
    /// Completes when the stored cookies were loaded, or after `stopWaiting`.
    Task<> opened();
    /// Whether the keychain hasn't responded yet.
    bool isOpening() const { return loading_ && !loading_->settled(); }
    /// Lets requests continue without the stored cookies. They are still restored if they arrive
    /// before a sign-in.
    void stopWaiting() { waits_ = false; }
    Task<> save();
    /// The next start doesn't restore the current session.
    Task<> dontRestore();
    /// Completes when the session can't be restored any more. Deleting the secrets may take longer.
    Task<> forget();

private:
    Task<> load();
    Task<bool> remember();

    SecureStore &secrets_;
    const QString path_;
    std::optional<QString> restorableName_;  // content of the file
    Session session_ = std::make_shared<Cookies>();
    QString name_;                   // a random ID of the session, or empty
    QMap<QString, QString> stored_;  // content of the keychain by key
    std::optional<Task<>> loading_;
    bool read_ = false, waits_ = true, restorable_ = true;
    QThreadPool writer_;  // last: its destructor finishes the writes
};
