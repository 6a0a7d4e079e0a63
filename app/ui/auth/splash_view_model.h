#pragma once
#include "core/view_model.h"

class AuthController;

struct SplashState {
    VALUE(SplashState)
    QML_VALUE_TYPE(splashState)
    FIELD(bool, keychainSilent) = false;
    FIELD(bool, offline) = false;
    FIELD(bool, signingOut) = false;
};

/// Shown while the session is being restored or ended. Explains long waits, and allows signing in
/// without the keychain.
class SplashViewModel : public ViewModel {
    VIEW_MODEL(SplashState)
public:
    explicit SplashViewModel(AuthController &auth);
    Q_INVOKABLE void signIn();

private:
    Task<> watch();
    AuthController &auth_;
};
