#include "form_rules.h"
#include <algorithm>

/// Something before the only "@", and a dot with something on both sides after it.
bool isValidEmail(const QString &email) {
    const QString text = email.trimmed();
    const qsizetype at = text.indexOf('@');
    if (at < 1 || text.indexOf('@', at + 1) >= 0) return false;
    if (std::any_of(text.begin(), text.end(), [](QChar c) { return c.isSpace(); })) return false;
    const QStringView domain = QStringView(text).mid(at + 1);
    return domain.size() >= 3 && domain.mid(1, domain.size() - 2).contains('.');
}

bool isValidPassword(const QString &password) {
    const auto isLetter = [](QChar c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
    const auto isDigit = [](QChar c) { return c >= '0' && c <= '9'; };
    return password.size() >= 8 && std::any_of(password.begin(), password.end(), isLetter) && std::any_of(password.begin(), password.end(), isDigit);
}

bool canSubmitLogin(const QString &email, const QString &password) { return isValidEmail(email) && !password.isEmpty(); }

bool canSubmitSignup(const QString &email, const QString &password, const QString &confirmation, bool privacyAgreed, bool termsAgreed) {
    return isValidEmail(email) && isValidPassword(password) && confirmation == password && privacyAgreed && termsAgreed;
}
