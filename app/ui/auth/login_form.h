#pragma once
#include "core/view_model.h"
#include "social_sign_in.h"

class AuthController;
class AuthRepository;
class Notices;
class RememberedEmail;
class Router;
class Texts;

struct LoginState {
    VALUE(LoginState)
    QML_VALUE_TYPE(loginState)
    FIELD(bool, signingIn) = false;
};

/// Signs in with an e-mail address and a password.
class LoginForm : public ViewModel {
    VIEW_MODEL(LoginState)
    Q_PROPERTY(QString rememberedEmail READ rememberedEmail CONSTANT FINAL)
    Q_PROPERTY(SocialSignIn *social READ social CONSTANT FINAL)
public:
    LoginForm(AuthController &auth, AuthRepository &accounts, RememberedEmail &remembered, Router &router, Notices &notices, Texts &texts);
    QString rememberedEmail() const;
    SocialSignIn *social() { return &social_; }
    Q_INVOKABLE bool canSubmit(const QString &email, const QString &password) const;
    Q_INVOKABLE void submit(const QString &email, const QString &password, bool remember);

private:
    Task<> signIn(QString email, QString password);
    Task<> offerResend(QString email);

    AuthController &auth_;
    AuthRepository &accounts_;
    RememberedEmail &remembered_;
    Router &router_;
    Notices &notices_;
    Texts &texts_;
    SocialSignIn social_;
};
