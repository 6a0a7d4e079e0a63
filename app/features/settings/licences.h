#pragma once
#include <QObject>
#include <QtQml/qqmlregistration.h>

/// The licences of what comes with Quelta, as their owners wrote them.
class Licences : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    /// Of what lies in this folder of the assets.
    Q_INVOKABLE QString textOf(const QString &folder) const;
};
