#pragma once
#include "core/scoped_stop_source.h"
#include "social_sign_in.h"

class AuthRepository;
class RememberedEmail;

struct SignupState {
    VALUE(SignupState)
    QML_VALUE_TYPE(signupState)
    FIELD(QString, emailError);
    FIELD(QString, passwordError);
};

/// Form for a new account.
class SignupForm : public ViewModel {
    VIEW_MODEL(SignupState)
    Q_PROPERTY(QString email READ email CONSTANT FINAL)
    Q_PROPERTY(SocialSignIn *social READ social CONSTANT FINAL)
public:
    SignupForm(
        AuthController &auth, AuthRepository &accounts, RememberedEmail &remembered, const Ui &ui)
        : ViewModel(Ready),
          auth_(auth),
          accounts_(accounts),
          remembered_(remembered),
          ui_(ui),
          social_(auth, ui) {
        endsWithPage_ = true;
    }
    QString email() const;
    /// Passes the entered address on to the sign-in.
    Q_INVOKABLE void keepTypedEmail(const QString &email);
    SocialSignIn *social() { return &social_; }
    Q_INVOKABLE bool isGoodPassword(const QString &password) const;
    Q_INVOKABLE bool canSubmit(const QString &email, const QString &password,
        const QString &confirmation, bool privacyAgreed, bool termsAgreed) const;
    Q_INVOKABLE void submit(const QString &email, const QString &password, int jlptLevel);

private:
    Task<> signUp(QString email, QString password, int jlptLevel);
    void show(std::exception_ptr failure);

    AuthController &auth_;
    AuthRepository &accounts_;
    RememberedEmail &remembered_;
    const Ui &ui_;
    SocialSignIn social_;
    ScopedStopSource closing_;
    bool answerLost_ = false;  // the previous attempt may have created the account
};
