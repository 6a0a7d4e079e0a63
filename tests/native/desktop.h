#pragma once
#include <QDBusConnection>
#include <QDBusConnectionInterface>
#include <QDBusVirtualObject>
#include <QProcess>
#include <QTemporaryFile>
#include <csignal>
#include <sys/prctl.h>

/// A D-Bus session for the test, with fake services. Must be created before the session bus is
/// used.
class Desktop {
public:
    Desktop() {
        rules_.open();
        // Doesn't start services automatically.
        rules_.write(
            "<busconfig><type>session</type><listen>unix:tmpdir=/tmp</listen><policy "
            "context='default'>"
            "<allow send_destination='*'/><allow eavesdrop='true'/><allow "
            "own='*'/></policy></busconfig>");
        rules_.flush();
        daemon_.setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGKILL); });
        daemon_.start(
            "dbus-daemon", {"--nofork", "--print-address", "--config-file", rules_.fileName()});
        daemon_.waitForReadyRead(-1);
        const QByteArray address = daemon_.readLine().trimmed();
        qputenv("DBUS_SESSION_BUS_ADDRESS", address);
        services_ = QDBusConnection::connectToBus(QString::fromLatin1(address), "services");
    }
    ~Desktop() {
        QDBusConnection::disconnectFromBus("services");
        daemon_.kill();
        daemon_.waitForFinished(-1);
    }
    /// Registers an object as a service.
    bool offer(const QString &service, const QString &path, QObject &object) {
        return services_.registerObject(path, &object, QDBusConnection::ExportAllSlots) &&
            services_.registerService(service);
    }
    bool offer(const QString &service, const QString &path, QDBusVirtualObject &object) {
        return services_.registerVirtualObject(path, &object) && services_.registerService(service);
    }
    bool has(const QString &service) const {
        return services_.interface()->isServiceRegistered(service);
    }
    void send(const QDBusMessage &signal) { services_.send(signal); }

private:
    QTemporaryFile rules_;
    QProcess daemon_;
    QDBusConnection services_{"none"};
};
