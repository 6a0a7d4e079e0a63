#pragma once
#include <QString>

/// What the forms of the account accept before anything is sent.
bool isValidEmail(const QString &email);
bool isValidPassword(const QString &password);
bool canSubmitLogin(const QString &email, const QString &password);
bool canSubmitSignup(const QString &email, const QString &password, const QString &confirmation,
    bool privacyAgreed, bool termsAgreed);
