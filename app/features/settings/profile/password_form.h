#pragma once
#include "core/view_model.h"
#include "ui.h"

class AuthController;
class AuthRepository;

struct PasswordState {
    VALUE(PasswordState)
    QML_VALUE_TYPE(passwordState)
    FIELD(bool, passwordSet) = false;   // whether there is a password to change
    FIELD(bool, currentWrong) = false;  // the current password was rejected
};

/// The new password of an attempt whose response was lost, or empty. The session keeps it, since
/// the learner may close the page before trying again.
struct UnconfirmedPassword {
    QString text;
};

/// Changes the password, or sets one for an account that has none.
class PasswordForm : public ViewModel {
    VIEW_MODEL(PasswordState)
public:
    PasswordForm(AuthController &auth, AuthRepository &accounts, UnconfirmedPassword &unconfirmed,
        const Ui &ui);
    Q_INVOKABLE bool isGood(const QString &password) const;
    Q_INVOKABLE void submit(const QString &current, const QString &next);

private:
    Task<> send(std::optional<QString> current, QString next);

    AuthController &auth_;
    AuthRepository &accounts_;
    UnconfirmedPassword &unconfirmed_;
    const Ui &ui_;
};
