#pragma once
#include "core/scoped_stop_source.h"
#include "core/view_model.h"
#include "ui.h"

class AuthController;

/// Sign-in with an account of another provider. Only available in the production flavour.
class SocialSignIn : public ViewModel {
    QML_CREATED_IN_CPP
    Q_PROPERTY(bool available READ available CONSTANT FINAL)
public:
    SocialSignIn(AuthController &auth, const Ui &ui) : ViewModel(Ready), auth_(auth), ui_(ui) {}
    static bool available();
    Q_INVOKABLE void google();

private:
    Task<> signInWithGoogle();
    Task<> askGoogle();

    AuthController &auth_;
    const Ui &ui_;
    ScopedStopSource closing_;
};
