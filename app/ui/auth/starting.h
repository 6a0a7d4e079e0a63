#pragma once
#include "core/view_model.h"

class AuthController;

struct StartingState {
    VALUE(StartingState)
    QML_VALUE_TYPE(startingState)
    FIELD(bool, keychainSilent)
    = false;
};

/// Nobody knows yet who is signed in. When that is because of the keychain, the learner is told and
/// can go on.
class Starting : public ViewModel {
    VIEW_MODEL(StartingState)
public:
    explicit Starting(AuthController &auth) : ViewModel(Ready), auth_(auth) { watch().start(); }
    Q_INVOKABLE void signIn();

private:
    Task<> watch();
    AuthController &auth_;
};
