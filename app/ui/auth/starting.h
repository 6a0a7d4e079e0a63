#pragma once
#include "core/view_model.h"

class AuthController;

struct StartingState {
    VALUE(StartingState)
    QML_VALUE_TYPE(startingState)
    FIELD(bool, keychainSilent) = false;
    FIELD(bool, offline) = false;
};

/// Nobody knows yet who is signed in. The learner is told why that takes time, and can go on when
/// it is because of the keychain.
class Starting : public ViewModel {
    VIEW_MODEL(StartingState)
public:
    explicit Starting(AuthController &auth);
    Q_INVOKABLE void signIn();

private:
    Task<> watch();
    AuthController &auth_;
};
