#pragma once
#include <QObject>
#include <QUrl>
#include <QtQml/qqmlregistration.h>

/// URLs of our website and its policies.
class Policies : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QUrl site READ site CONSTANT FINAL)
    Q_PROPERTY(QUrl terms READ terms CONSTANT FINAL)
    Q_PROPERTY(QUrl privacy READ privacy CONSTANT FINAL)
public:
    static QUrl site() { return QUrl(QUELTA_SITE); }
    static QUrl terms() { return QUrl(QUELTA_SITE "/terms_of_use"); }
    static QUrl privacy() { return QUrl(QUELTA_SITE "/privacy_policy"); }
};
