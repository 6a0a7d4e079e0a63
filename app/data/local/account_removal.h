#pragma once
#include "config/platform.h"
#include "core/task.h"

/// The beginning of the keychain entry with an API key, by provider. The user's ID follows.
inline constexpr const char *apiKeyEntries[] = {"ok.", "ck."};

/// Deletes the data of a learner on this device after the server has deleted the account. The
/// preferences contain the learner until everything is deleted, so that the next start completes
/// what was interrupted.
class AccountRemoval : public QObject {
public:
    explicit AccountRemoval(const Platform &platform) : platform_(platform) {}
    /// The ID of the deleted account whose data is still here, or empty.
    QString userId() const;
    /// The server has deleted this account. Somebody else may have signed in meanwhile.
    Task<bool> confirm(QString userId, QString email);
    /// Deletes the preferences, files and secrets of the confirmed account, if there is one.
    Task<> complete();

    /// Remembers who is signed in, for `completeLatest` after a restart.
    Task<bool> noteLearner(QString userId);
    /// The server refuses that learner, whose account is deleted: deletes the data here too.
    Task<> completeLatest();

private:
    const Platform &platform_;
};
