#pragma once
#include <QDBusConnection>
#include <QDBusConnectionInterface>
#include <QProcess>

/// A desktop session of the test's own, on whose bus the test plays the services. Make it before anything uses the session bus.
class Desktop {
public:
    Desktop() {
        daemon_.start("dbus-daemon", {"--session", "--nofork", "--print-address"});
        daemon_.waitForReadyRead();
        const QByteArray address = daemon_.readLine().trimmed();
        qputenv("DBUS_SESSION_BUS_ADDRESS", address);
        services_ = QDBusConnection::connectToBus(QString::fromLatin1(address), "services");
    }
    ~Desktop() {
        QDBusConnection::disconnectFromBus("services");
        daemon_.kill();
        daemon_.waitForFinished();
    }
    /// Lets an object answer calls to a service.
    bool offer(const QString &service, const QString &path, QObject &object) {
        return services_.registerObject(path, &object, QDBusConnection::ExportAllSlots) && services_.registerService(service);
    }
    bool has(const QString &service) const { return services_.interface()->isServiceRegistered(service); }
    void send(const QDBusMessage &signal) { services_.send(signal); }

private:
    QProcess daemon_;
    QDBusConnection services_{"none"};
};
