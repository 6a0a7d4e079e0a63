#pragma once
#include <QObject>
#include <QtQml/qqmlregistration.h>

/// What the forms of the account accept before anything is sent.
bool isValidEmail(const QString &email);
bool isValidPassword(const QString &password);
bool canSubmitLogin(const QString &email, const QString &password);
bool canSubmitSignup(const QString &email, const QString &password, const QString &confirmation,
    bool privacyAgreed, bool termsAgreed);

/// The same for a field that says what is wrong.
class FormRules : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    Q_INVOKABLE static bool isEmail(const QString &text) { return isValidEmail(text); }
};
