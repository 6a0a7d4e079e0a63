#pragma once
#include <QObject>
#include <QtQml/qqmlregistration.h>

/// Client-side validation of the account forms.
bool isValidEmail(const QString &email);
bool isValidPassword(const QString &password);
bool canSubmitLogin(const QString &email, const QString &password);
bool canSubmitSignup(const QString &email, const QString &password, const QString &confirmation,
    bool privacyAgreed, bool termsAgreed);

/// The same for QML.
class FormRules : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    Q_INVOKABLE static bool isEmail(const QString &text) { return isValidEmail(text); }
};
