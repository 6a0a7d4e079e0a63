#pragma once
#include <QObject>

/// Lets one Quelta run at a time, since two would overwrite what the other remembers and renew the same session.
class OnlyInstance : public QObject {
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "example.quelta.Quelta")
public:
    /// Whether this one may run. Otherwise the other one has come forward and shows the location, if there is one.
    bool begin(const QString &location);

public slots:
    void open(const QString &location) { emit opened(location); }

signals:
    void opened(const QString &location);
};
