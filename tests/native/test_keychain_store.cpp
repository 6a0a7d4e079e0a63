#include "native/desktop.h"
#include "native/keychain_store.h"
#include "result_of.h"
#include <QDBusMetaType>
#include <QDirIterator>
#include <QTemporaryDir>
#include <QtTest>
#include <csignal>

/// The window in which GNOME asks for the password of a keyring. The learner always cancels.
class CancelledPrompt : public QDBusVirtualObject {
public:
    QString introspect(const QString &) const override { return {}; }
    bool handleMessage(const QDBusMessage &call, const QDBusConnection &bus) override {
        if (call.member() == "BeginPrompting") ++shown;
        return bus.send(call.createErrorReply("org.gnome.keyring.Prompter.Failed", "cancelled"));
    }
    std::atomic<int> shown = 0;
};

class TestKeychainStore : public QObject {
    Q_OBJECT
    QTemporaryDir home_;

private slots:
    void initTestCase() {
        qputenv("HOME", home_.path().toUtf8());
        qunsetenv("XDG_DATA_HOME");     // it would point to the keyrings of the developer
        std::signal(SIGTERM, SIG_IGN);  // clients of the bus are terminated with it
    }
    void worksWithoutKeychain();
    void asksOnceForNewKeyring();
    void storesSecretsInKeychain();
    void tellsLockedSecretFromMissingOne();
    void savesOnceUnlockedElsewhere();

private:
    /// All tests share one, since libsecret connects only once.
    Desktop &desktop() {
        if (!desktop_) desktop_.emplace();
        return *desktop_;
    }
    void open(const QStringList &options = {}) {
        const Desktop &bus = desktop();  // to which the keyring connects
        keyring_.start(
            "gnome-keyring-daemon", QStringList{"--components=secrets", "--foreground"} + options);
        keyring_.write("password");
        keyring_.closeWriteChannel();
        QTRY_VERIFY(bus.has("org.freedesktop.secrets"));
    }
    void close() {
        keyring_.terminate();
        keyring_.waitForFinished(-1);
        QTRY_VERIFY(!desktop().has("org.freedesktop.secrets"));
    }
    CancelledPrompt prompt_;
    std::optional<Desktop> desktop_;
    QProcess keyring_;

    /// Whether any file of the learner contains the text.
    bool isOnDisk(const QByteArray &text) const {
        for (QDirIterator files(
                 home_.path(), QDir::Files | QDir::Hidden, QDirIterator::Subdirectories);
            files.hasNext();) {
            QFile file(files.next());
            if (file.open(QFile::ReadOnly) && file.readAll().contains(text)) return true;
        }
        return false;
    }
};

void TestKeychainStore::worksWithoutKeychain() {
    qputenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere");
    QStringList reasons;
    KeychainStore store;
    connect(&store, &SecureStore::unavailable, [&](const QString &reason) { reasons += reason; });
    const auto early = store.read("cj.a"), other = store.read("cj.b");
    QCOMPARE(resultOf(early), std::nullopt);
    QCOMPARE(resultOf(other), std::nullopt);
    resultOf(store.write("cj.a", "kotoba-secret"));
    QCOMPARE(resultOf(store.read("cj.a")), "kotoba-secret");
    QVERIFY(!isOnDisk("kotoba-secret"));
    QVERIFY_THROWS_EXCEPTION(SecureStoreFailure, resultOf(store.remove("cj.a")));
    QCOMPARE(resultOf(store.read("cj.a")), std::nullopt);
    QCOMPARE(reasons.size(), 1);
    QVERIFY(!reasons[0].isEmpty());
}

/// Without a default keyring, GNOME asks for the password of a new one.
void TestKeychainStore::asksOnceForNewKeyring() {
    QVERIFY(desktop().offer(
        "org.gnome.keyring.SystemPrompter", "/org/gnome/keyring/Prompter", prompt_));
    open();
    KeychainStore store;
    QSignalSpy told(&store, &SecureStore::unavailable);
    QCOMPARE(resultOf(store.read("cj.a")), std::nullopt);
    for (const QString secret : {"first", "refreshed"}) {
        resultOf(store.write("cj.a", secret));
        QCOMPARE(resultOf(store.read("cj.a")), secret);
    }
    QCOMPARE(prompt_.shown, 1);
    resultOf(store.write("key", "entered by the learner"));
    QCOMPARE(prompt_.shown, 2);
    QCOMPARE(told.size(), 1);
    close();
}

void TestKeychainStore::storesSecretsInKeychain() {
    open({"--unlock"});

    {
        KeychainStore store;
        store.write("cj.a", "old").detach();
        resultOf(store.write("cj.a", "kotoba-secret 言葉"));
        QCOMPARE(resultOf(store.read("cj.a")), "kotoba-secret 言葉");
    }
    KeychainStore next;
    QCOMPARE(resultOf(next.read("cj.a")), "kotoba-secret 言葉");
    QVERIFY(isOnDisk("GnomeKeyring"));
    QVERIFY(!isOnDisk("kotoba-secret"));
    resultOf(next.remove("cj.a"));
    resultOf(next.remove("cj.a"));
    QCOMPARE(resultOf(next.read("cj.a")), std::nullopt);

    resultOf(next.write("cj.gone", "1"));
    close();
    QSignalSpy told(&next, &SecureStore::unavailable);
    resultOf(next.write("cj.a", "while it was away"));
    QVERIFY_THROWS_EXCEPTION(SecureStoreFailure, resultOf(next.remove("cj.gone")));
    QCOMPARE(resultOf(next.read("cj.a")), "while it was away");
    QCOMPARE(resultOf(next.read("cj.gone")), std::nullopt);
    QCOMPARE(told.size(), 1);
    open({"--unlock"});
    resultOf(next.write("cj.b", "after it came back"));
    KeychainStore last;
    QCOMPARE(resultOf(last.read("cj.a")), "while it was away");
    QCOMPARE(resultOf(last.read("cj.b")), "after it came back");
    QCOMPARE(resultOf(last.read("cj.gone")), std::nullopt);
    close();
}

/// Deleting a secret that stays in the locked keyring is a failure, also if a newer one was only
/// in memory.
void TestKeychainStore::tellsLockedSecretFromMissingOne() {
    open({"--unlock"});
    for (const QString key : {"locked", "replaced"})
        resultOf(KeychainStore().write(key, "kotoba-secret"));
    close();
    open();
    KeychainStore store;
    QSignalSpy told(&store, &SecureStore::unavailable);
    QCOMPARE(resultOf(store.read("missing")), std::nullopt);
    QCOMPARE(told.size(), 0);
    QVERIFY(!store.isLocked());
    QCOMPARE(resultOf(store.read("locked")), std::nullopt);
    QVERIFY(store.isLocked());
    QCOMPARE(told.size(), 1);
    resultOf(store.write("replaced", "only in memory"));
    for (const QString key : {"locked", "replaced", "replaced"})
        QVERIFY_THROWS_EXCEPTION(SecureStoreFailure, resultOf(store.remove(key)));
    close();
    open({"--unlock"});
    resultOf(store.remove("replaced"));  // asks again
    for (const QString key : {"locked", "replaced"})
        QCOMPARE(resultOf(KeychainStore().read(key)), std::nullopt);
    close();
}

/// The secret of a call over D-Bus.
struct PlainSecret {
    QDBusObjectPath session;
    QByteArray parameters, value;
    QString type;
    friend QDBusArgument &operator<<(QDBusArgument &to, const PlainSecret &secret) {
        to.beginStructure();
        to << secret.session << secret.parameters << secret.value << secret.type;
        to.endStructure();
        return to;
    }
    friend const QDBusArgument &operator>>(const QDBusArgument &from, PlainSecret &) {
        return from;
    }
};

/// As another program does that needs the keyring.
static void unlockKeyring() {
    qDBusRegisterMetaType<PlainSecret>();
    const auto call = [](const QString &interface, const QString &method,
                          const QVariantList &arguments) {
        auto message = QDBusMessage::createMethodCall(
            "org.freedesktop.secrets", "/org/freedesktop/secrets", interface, method);
        message.setArguments(arguments);
        return QDBusConnection::sessionBus().call(message);
    };
    const auto session = call("org.freedesktop.Secret.Service", "OpenSession",
        {"plain", QVariant::fromValue(QDBusVariant(""))});
    call("org.gnome.keyring.InternalUnsupportedGuiltRiddenInterface", "UnlockWithMasterPassword",
        {QVariant::fromValue(QDBusObjectPath("/org/freedesktop/secrets/collection/login")),
            QVariant::fromValue(PlainSecret{session.arguments().last().value<QDBusObjectPath>(), {},
                "password", "text/plain"})});
}

void TestKeychainStore::savesOnceUnlockedElsewhere() {
    open({"--unlock"});
    resultOf(KeychainStore().write("earlier", "kotoba-secret"));
    close();
    open();
    KeychainStore store;
    QSignalSpy unlocked(&store, &SecureStore::unlocked);
    QCOMPARE(resultOf(store.read("earlier")), std::nullopt);
    resultOf(store.write("key", "refused"));
    const int before = prompt_.shown;
    resultOf(store.write("key", "refreshed"));
    QCOMPARE(prompt_.shown, before);
    store.askAgain();
    resultOf(store.write("key", "entered by the learner"));
    QCOMPARE(prompt_.shown, before + 1);
    QVERIFY(!store.isPersistent());
    unlockKeyring();
    QTRY_VERIFY(store.isPersistent());
    QVERIFY(!unlocked.isEmpty());
    QCOMPARE(resultOf(store.read("earlier")), "kotoba-secret");
    QCOMPARE(resultOf(KeychainStore().read("key")), "entered by the learner");
    close();
}

QTEST_GUILESS_MAIN(TestKeychainStore)
#include "test_keychain_store.moc"
