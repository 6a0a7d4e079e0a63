#pragma once
#include "config/platform.h"
#include "core/task.h"

struct AuthUserResponse;

/// The beginning of the keychain entry with an API key, by provider. The user's ID follows.
inline constexpr const char *apiKeyEntries[] = {"ok.", "ck."};

/// Deletes the data of a learner on this device, together with the account. The preferences contain
/// the learner from the request until everything is deleted, so that the next start completes what
/// was interrupted.
class AccountRemoval : public QObject {
public:
    explicit AccountRemoval(const Platform &platform) : platform_(platform) {}
    /// `Requested` until it is known whether the server has deleted the account.
    enum State { None, Requested, Confirmed };
    State state() const;
    QString userId() const;
    QString email() const;
    Task<bool> begin(const AuthUserResponse &learner);
    /// The server has deleted this account. Somebody else may have signed in meanwhile.
    Task<bool> confirm(QString userId, QString email);
    /// The account still exists, or nobody can find out any more. Has no effect once confirmed.
    Task<bool> cancel();
    /// Deletes preferences, files and secrets.
    Task<> complete();

    /// Remembers who is signed in, for `completeElsewhere` after a restart.
    Task<bool> noteLearner(QString userId);
    /// The account of that learner was deleted on another device: deletes the data here too.
    Task<> completeElsewhere();

private:
    const Platform &platform_;
};
