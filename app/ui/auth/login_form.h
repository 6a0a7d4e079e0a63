#pragma once
#include "core/scoped_stop_source.h"
#include "social_sign_in.h"

class AuthRepository;
class RememberedEmail;

/// Sign-in with email address and password.
class LoginForm : public ViewModel {
    QML_CREATED_IN_CPP
    Q_PROPERTY(QString email READ email CONSTANT FINAL)
    Q_PROPERTY(bool remembers READ remembers NOTIFY changed FINAL)
    Q_PROPERTY(bool offline READ offline NOTIFY changed FINAL)
    Q_PROPERTY(bool expired READ expired NOTIFY changed FINAL)
    Q_PROPERTY(bool accountDeleted READ accountDeleted NOTIFY changed FINAL)
    Q_PROPERTY(bool forgotten READ forgotten NOTIFY changed FINAL)
    Q_PROPERTY(bool resumable READ resumable NOTIFY changed FINAL)
    Q_PROPERTY(QString resumableEmail READ resumableEmail NOTIFY changed FINAL)
    Q_PROPERTY(SocialSignIn *social READ social CONSTANT FINAL)
public:
    LoginForm(
        AuthController &auth, AuthRepository &accounts, RememberedEmail &remembered, const Ui &ui);
    /// Initial content of the field.
    QString email() const;
    /// Whether the learner of this address has asked to remember it.
    bool remembers() const { return remembers_; }
    /// The server can't be reached. A previous session will be restored as soon as it can.
    bool offline() const;
    /// The previous session has expired.
    bool expired() const;
    /// The account was deleted on another device.
    bool accountDeleted() const;
    /// The previous session was lost because the keychain didn't store it.
    bool forgotten() const;
    /// The previous session is still valid. It isn't restored by itself, since the form is in use.
    bool resumable() const;
    /// Whose session it is.
    QString resumableEmail() const;
    Q_INVOKABLE void resume();
    /// Passes the entered address on to the next page.
    Q_INVOKABLE void keepTypedEmail(const QString &email);
    SocialSignIn *social() { return &social_; }
    Q_INVOKABLE bool canSubmit(const QString &email, const QString &password) const;
    Q_INVOKABLE void submit(const QString &email, const QString &password, bool remember);
    /// Cancels a running sign-in: somebody else may be using the form now.
    Q_INVOKABLE void edited(const QString &email, const QString &password);

signals:
    /// Email address or password are wrong.
    void refused();
    /// Another address was entered, so the password may be somebody else's.
    void otherAddress();

private:
    bool refusedByPortal(std::exception_ptr failure) const;
    Task<> signIn(QString email, QString password, std::stop_token stop);
    Task<> offerResend(QString email);

    AuthController &auth_;
    AuthRepository &accounts_;
    RememberedEmail &remembered_;
    const Ui &ui_;
    QString address_;
    bool remembers_;
    SocialSignIn social_;
    std::unique_ptr<ScopedStopSource> signingIn_ = std::make_unique<ScopedStopSource>();
};
