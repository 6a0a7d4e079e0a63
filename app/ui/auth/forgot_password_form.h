#pragma once
#include "core/view_model.h"
#include "ui.h"
#include <QTimer>

class AuthRepository;
class RememberedEmail;

struct ForgotPasswordState {
    VALUE(ForgotPasswordState)
    QML_VALUE_TYPE(forgotPasswordState)
    FIELD(QString, sentTo);    // empty until an email was sent
    FIELD(int, cooldown) = 0;  // seconds until another email may be sent
};

/// Requests an email with a link to reset the password.
class ForgotPasswordForm : public ViewModel {
    VIEW_MODEL(ForgotPasswordState)
    Q_PROPERTY(QString email READ email CONSTANT FINAL)
public:
    ForgotPasswordForm(AuthRepository &accounts, RememberedEmail &remembered, const Ui &ui);
    QString email() const;
    /// Passes the entered address on to the sign-in.
    Q_INVOKABLE void keepTypedEmail(const QString &email);
    Q_INVOKABLE bool canSubmit(const QString &email) const;
    Q_INVOKABLE void submit(const QString &email);
    Q_INVOKABLE void resend();

private:
    Task<> send(QString email);
    void tick();

    AuthRepository &accounts_;
    RememberedEmail &remembered_;
    const Ui &ui_;
    QTimer second_;
};
