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
    /// The ID of the learner whose account is being deleted, or empty.
    QString userId() const;
    Task<bool> begin(const AuthUserResponse &learner);
    /// The account still exists.
    Task<bool> cancel();
    /// Deletes preferences, files and secrets.
    Task<> complete();

private:
    const Platform &platform_;
};
