#pragma once
#include "core/view_model.h"

class AuthController;

struct SplashState {
    VALUE(SplashState)
    QML_VALUE_TYPE(splashState)
    FIELD(bool, keychainSilent) = false;
    FIELD(bool, offline) = false;
};

/// Nobody knows yet who is signed in. The learner is told why that takes time, and can go on when
/// it is because of the keychain.
class SplashViewModel : public ViewModel {
    VIEW_MODEL(SplashState)
public:
    explicit SplashViewModel(AuthController &auth);
    Q_INVOKABLE void signIn();

private:
    Task<> watch();
    AuthController &auth_;
};
