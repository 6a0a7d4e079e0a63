#pragma once
#include <QObject>
#include <QtQml/qqmlregistration.h>

/// Licence texts of the included components.
class Licences : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    /// The licence in a folder of the assets.
    Q_INVOKABLE QString textOf(const QString &folder) const;
};
