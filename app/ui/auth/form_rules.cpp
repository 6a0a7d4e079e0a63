#include "form_rules.h"
#include <QRegularExpression>

bool isValidEmail(const QString &email) {
    static const QRegularExpression form(
        R"(\A[^@\s]+@[^@\s]+\.[^@\s]+\z)", QRegularExpression::UseUnicodePropertiesOption);
    return form.match(email.trimmed()).hasMatch();
}

bool isValidPassword(const QString &password) {
    static const QRegularExpression letter("[A-Za-z]"), digit("[0-9]");
    return password.size() >= 8 && password.contains(letter) && password.contains(digit);
}

bool canSubmitLogin(const QString &email, const QString &password) {
    return isValidEmail(email) && !password.isEmpty();
}

bool canSubmitSignup(const QString &email, const QString &password, const QString &confirmation,
    bool privacyAgreed, bool termsAgreed) {
    return isValidEmail(email) && isValidPassword(password) && confirmation == password &&
        privacyAgreed && termsAgreed;
}
