#pragma once
#include "avatar_change.h"
#include "google_link.h"

struct ProfileState {
    VALUE(ProfileState)
    QML_VALUE_TYPE(profileState)
    FIELD(QString, avatarUrl);
    FIELD(QString, nickname);
    FIELD(QString, email);
    FIELD(bool, googleLinked) = false;
    FIELD(bool, appleLinked) = false;
    FIELD(bool, passwordSet) = false;
    OPTIONAL(int, jlptLevel);
    OPTIONAL(int, savedLevel);
};

/// The learner's profile.
class ProfileForm : public ViewModel {
    VIEW_MODEL(ProfileState)
    Q_PROPERTY(AvatarChange *avatar READ avatar CONSTANT FINAL)
    Q_PROPERTY(GoogleLink *google READ google CONSTANT FINAL)
public:
    ProfileForm(
        AuthController &auth, ProfileRepository &profiles, AvatarCache &pictures, const Ui &ui);
    AvatarChange *avatar() { return &avatar_; }
    GoogleLink *google() { return &google_; }
    Q_INVOKABLE void chooseLevel(int level);
    Q_INVOKABLE void save(const QString &nickname);
    Q_INVOKABLE void signOut();

    /// Time to answer the question about unsaved changes before a sign-out. Replaceable for tests.
    std::chrono::milliseconds timeToAnswer = std::chrono::minutes(1);

private:
    void read();
    Task<> load(Run) override;
    Task<> send(QString nickname);

    AuthController &auth_;
    ProfileRepository &profiles_;
    const Ui &ui_;
    AvatarChange avatar_;
    GoogleLink google_;
    bool isUnsure_ = false;  // the server may have saved something else: its response was lost
};
