#pragma once
#include "core/view_model.h"

class AuthController;
class Notices;
class Texts;

struct SocialSignInState {
    VALUE(SocialSignInState)
    QML_VALUE_TYPE(socialSignInState)
    FIELD(bool, googleBusy) = false;
};

/// Signs in with an account that the learner has elsewhere. Offered by the production server only.
class SocialSignIn : public ViewModel {
    VIEW_MODEL(SocialSignInState)
    Q_PROPERTY(bool available READ available CONSTANT FINAL)
public:
    SocialSignIn(AuthController &auth, Notices &notices, Texts &texts);
    static bool available();
    Q_INVOKABLE void google();

private:
    Task<> signInWithGoogle();

    AuthController &auth_;
    Notices &notices_;
    Texts &texts_;
};
