#pragma once
#include "data/api/account_api.h"
#include "data/api/quelta_api_client.h"
#include "retry_unanswered.h"

/// The learner's profile.
class ProfileRepository : public QObject {
    Q_OBJECT
public:
    explicit ProfileRepository(QueltaApiClient &api) : api_(api) {}

    Task<ProfileResponse> get();
    Task<ProfileResponse> update(UpdateProfileRequest changes);
    Task<AuthUserResponse> uploadAvatar(QByteArray jpeg);
    Task<AuthUserResponse> linkGoogle(QString currentPassword, QString idToken) {
        return retryUnanswered(*this, [=, this] {
            return api_.profileController().linkGoogle(
                {.currentPassword = currentPassword, .idToken = idToken});
        });
    }
    /// Cached JLPT level. Missing if the learner chose none or the request fails.
    Task<std::optional<int>> jlptLevel();

signals:
    void changed(const ProfileResponse &profile);

private:
    QueltaApiClient &api_;
    std::optional<ProfileResponse> known_;
    NewestChanges newest_;
};
