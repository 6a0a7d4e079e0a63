#pragma once
#include "social_sign_in.h"

class AuthRepository;
class RememberedEmail;

/// Signs in with an e-mail address and a password.
class LoginForm : public ViewModel {
    QML_CREATED_IN_CPP
    Q_PROPERTY(QString email READ email CONSTANT FINAL)
    Q_PROPERTY(bool remembers READ remembers CONSTANT FINAL)
    Q_PROPERTY(bool offline READ offline NOTIFY changed FINAL)
    Q_PROPERTY(bool expired READ expired NOTIFY changed FINAL)
    Q_PROPERTY(bool forgotten READ forgotten NOTIFY changed FINAL)
    Q_PROPERTY(SocialSignIn *social READ social CONSTANT FINAL)
public:
    LoginForm(
        AuthController &auth, AuthRepository &accounts, RememberedEmail &remembered, const Ui &ui);
    /// What the field holds at first.
    QString email() const;
    bool remembers() const;
    /// Whoever was signed in is so again as soon as the server can be reached.
    bool offline() const;
    /// The last session ended by itself.
    bool expired() const;
    /// It ended with the last run, since the keychain didn't keep it.
    bool forgotten() const;
    /// Lets the next page of the way in begin with what was typed here.
    Q_INVOKABLE void keepTypedEmail(const QString &email);
    SocialSignIn *social() { return &social_; }
    Q_INVOKABLE bool canSubmit(const QString &email, const QString &password) const;
    Q_INVOKABLE void submit(const QString &email, const QString &password, bool remember);

private:
    Task<> signIn(QString email, QString password);
    Task<> offerResend(QString email);

    AuthController &auth_;
    AuthRepository &accounts_;
    RememberedEmail &remembered_;
    const Ui &ui_;
    SocialSignIn social_;
};
