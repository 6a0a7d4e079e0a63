#include "desktop_file_chooser.h"
#include "assistive_technology.h"
#include "native/screen_reader.h"
#include "native/system_appearance.h"
#include "native/wake_lock.h"
#include "native/desktop.h"
#include "native/external_programs.h"
#include "screen_layout.h"
#include <QDBusContext>
#include <QDBusMessage>
#include <QDBusMetaType>
#include <QDesktopServices>
#include <QtTest>

/// Fake screen saver service that records its calls.
class ScreenSaver : public QObject {
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.freedesktop.ScreenSaver")
public:
    QSet<uint> locks;
    uint given = 0;
public slots:
    uint Inhibit(const QString &, const QString &) {
        locks.insert(++given);
        return given;
    }
    void UnInhibit(uint cookie) { locks.remove(cookie); }
};

using Groups = QMap<QString, QVariantMap>;
Q_DECLARE_METATYPE(Groups)

/// Fake settings portal.
class DesktopSettings : public QObject {
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.freedesktop.portal.Settings")
public slots:
    Groups ReadAll(const QStringList &) {
        return {{"org.freedesktop.appearance", {{"color-scheme", 1u}}},
            {"org.gnome.desktop.interface", {{"enable-animations", true}}}};
    }
};

/// Fake file dialog.
class FileChooser : public QObject, QDBusContext {
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.freedesktop.portal.FileChooser")
public:
    QString title, place;
    QList<std::pair<QString, QList<std::pair<uint, QString>>>> filters;
public slots:
    QDBusObjectPath OpenFile(const QString &, const QString &title, const QVariantMap &options) {
        this->title = title;
        options["filters"].value<QDBusArgument>() >> filters;
        place = "/org/freedesktop/portal/desktop/request/" +
            message().service().mid(1).replace('.', '_') + '/' + options["handle_token"].toString();
        return QDBusObjectPath(place);
    }
};

using Listeners = QList<std::pair<QString, QString>>;
Q_DECLARE_METATYPE(Listeners)

/// Fake registry of assistive technology.
class AccessibilityRegistry : public QObject {
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.a11y.atspi.Registry")
public:
    Listeners listeners;
public slots:
    Listeners GetRegisteredEvents() { return listeners; }
};

class TestDesktopServices : public QObject {
    Q_OBJECT
    Desktop desktop_;

private slots:
    void worksWithoutServices();
    void keepsScreenOnWhileNeeded();
    void followsAppearance();
    void noticesScreenReader();
    void opensFilePortal();
    void reportsMissingProgram();
};

void TestDesktopServices::worksWithoutServices() {
    int failures = 0;
    const auto before = std::exchange(unhandledFailure, [&](auto) { ++failures; });
    SystemAppearance appearance;
    WakeLock lock;
    lock.setNeeded("settings", true);
    QTest::qWait(100);
    QVERIFY(!appearance.dark() && !appearance.reducedMotion());
    QCOMPARE(failures, 0);
    unhandledFailure = before;
}

void TestDesktopServices::keepsScreenOnWhileNeeded() {
    ScreenSaver saver;
    QVERIFY(desktop_.offer("org.freedesktop.ScreenSaver", "/org/freedesktop/ScreenSaver", saver));
    std::optional<WakeLock> lock(std::in_place);
    lock->setNeeded("settings", true);
    lock->setNeeded("download", true);
    QTRY_COMPARE(saver.locks.size(), 1);
    lock->setNeeded("settings", false);
    QTest::qWait(30);
    QCOMPARE(saver.locks.size(), 1);
    lock->setNeeded("download", false);
    QTRY_COMPARE(saver.locks.size(), 0);
    QTest::qWait(30);  // until the lock is established

    lock->setNeeded("settings", true);  // released before the desktop has responded
    lock->setNeeded("settings", false);
    QTRY_COMPARE(saver.given, 2u);
    QTRY_COMPARE(saver.locks.size(), 0);

    lock->setNeeded("settings", true);
    QTRY_COMPARE(saver.locks.size(), 1);
    QTest::qWait(30);
    lock.reset();
    QTRY_COMPARE(saver.locks.size(), 0);
}

void TestDesktopServices::followsAppearance() {
    qDBusRegisterMetaType<Groups>();
    DesktopSettings settings;
    const QString path = "/org/freedesktop/portal/desktop";
    QVERIFY(desktop_.offer("org.freedesktop.portal.Desktop", path, settings));
    SystemAppearance appearance;
    QSignalSpy changes(&appearance, &SystemAppearance::changed);
    QTRY_VERIFY(appearance.dark());
    QVERIFY(!appearance.reducedMotion());

    const auto change = [&](const QString &group, const QString &key, const QVariant &value) {
        auto signal =
            QDBusMessage::createSignal(path, "org.freedesktop.portal.Settings", "SettingChanged");
        signal.setArguments({group, key, QVariant::fromValue(QDBusVariant(value))});
        desktop_.send(signal);
    };
    change("org.freedesktop.appearance", "color-scheme", 2u);
    QTRY_VERIFY(!appearance.dark());
    change("org.gnome.desktop.interface", "enable-animations", false);
    QTRY_VERIFY(appearance.reducedMotion());
    change("org.gnome.desktop.interface", "enable-animations", true);
    QTRY_VERIFY(!appearance.reducedMotion());
    change("org.gnome.desktop.interface", "text-scaling-factor", 1.25);
    QTRY_COMPARE(appearance.textScale(), 1.25);
    for (const auto &[scale, left] : {std::pair(1.25, 1.0), {2.5, 1.0}, {2.0, 1.25}, {1.0, 1.25}}) {
        changes.clear();
        arrange({{"", 0, 0, 800, 800, scale}});
        QCOMPARE(appearance.textScale(), left);
        QCOMPARE(changes.size(), 1);
    }
    const int before = changes.size();
    change("org.gnome.desktop.interface", "font-name", "Sans 11");
    change("org.freedesktop.appearance", "reduced-motion", 1u);
    QTRY_VERIFY(appearance.reducedMotion());
    QCOMPARE(changes.size(), before + 1);
}

void TestDesktopServices::noticesScreenReader() {
    qDBusRegisterMetaType<std::pair<QString, QString>>();
    qDBusRegisterMetaType<Listeners>();
    const QString service = "org.a11y.atspi.Registry", path = "/org/a11y/atspi/registry";
    AccessibilityRegistry registry;
    QVERIFY(desktop_.offer(service, path, registry));
    QDBusConnection::connectToBus(qEnvironmentVariable("DBUS_SESSION_BUS_ADDRESS"), "a11y");
    const ScreenReader active;  // for Qt, every client is one
    ScreenReaderStatus status;
    QSignalSpy changes(&status, &ScreenReaderStatus::changed);
    const auto listen = [&](const Listeners &listeners) {
        registry.listeners = listeners;
        desktop_.send(QDBusMessage::createSignal(path, service, "EventListenerRegistered"));
    };
    const Listeners keyboard{{":1.4", "Object:StateChanged:Focused"}, {":1.4", "Window:Activate:"}};
    listen(keyboard);
    QTest::qWait(300);
    QVERIFY(!status.isRunning());
    for (const auto *event :
        {"Object:PropertyChange:AccessibleName", "Object:PropertyChange:", "Object::"}) {
        listen(keyboard + Listeners{{":1.5", event}});
        QTRY_VERIFY2(status.isRunning(), event);
        listen(keyboard);
        QTRY_VERIFY(!status.isRunning());
    }
    QCOMPARE(changes.size(), 6);
    QDBusConnection::disconnectFromBus("a11y");
}

void TestDesktopServices::opensFilePortal() {
    DesktopFileChooser chooser;
    QSignalSpy missing(&chooser, &DesktopFileChooser::missing),
        answers(&chooser, &DesktopFileChooser::answered);
    chooser.choose("Choose", "Photos");
    QTRY_COMPARE(missing.size(), 1);

    FileChooser window;
    QVERIFY(desktop_.offer(
        "org.freedesktop.portal.Desktop", "/org/freedesktop/portal/desktop", window));
    const auto answer = [&](uint refusal, const QVariantMap &results) {
        auto signal =
            QDBusMessage::createSignal(window.place, "org.freedesktop.portal.Request", "Response");
        signal.setArguments({refusal, results});
        desktop_.send(signal);
    };
    chooser.choose("Choose", "Photos", {}, true);
    QTRY_COMPARE(window.title, "Choose");
    answer(0,
        {{"uris", QStringList{"file:///pictures/menu%20card.jpg", "file:///pictures/sign.jpg"}}});
    QTRY_COMPARE(answers.size(), 1);
    QCOMPARE(answers[0][0].value<QList<QUrl>>(),
        (QList{QUrl::fromLocalFile("/pictures/menu card.jpg"),
            QUrl::fromLocalFile("/pictures/sign.jpg")}));
    answer(1, {});
    QTRY_COMPARE(answers.size(), 2);
    QVERIFY(answers[1][0].value<QList<QUrl>>().isEmpty());
    chooser.choose("Choose", "Files", {"pdf"});
    QTRY_COMPARE(window.filters.value(0).first, "Files");
    QVERIFY(QDir::match(window.filters[0].second[0].second, "MENU.PDF"));
}

void TestDesktopServices::reportsMissingProgram() {
    const QTemporaryDir folder;
    const QString opened = folder.filePath("opened");
    QFile opener(folder.filePath("xdg-open"));
    QVERIFY(opener.open(QFile::WriteOnly));
    opener.write(
        "#!/bin/sh\necho \"$1\" >>" + opened.toUtf8() + "\ncase $1 in mailto:*) exit 3; esac");
    opener.setPermissions(QFile::ReadOwner | QFile::ExeOwner);
    opener.close();
    const QByteArray path = qgetenv("PATH");
    qputenv("PATH", folder.path().toUtf8() + ':' + path);

    ExternalPrograms programs;
    QSignalSpy missing(&programs, &ExternalPrograms::missing);
    const QUrl site("https://quelta.example/guide?q=%E7%8C%AB&a=b%26c#key"),
        mail("mailto:?body=a%20b%26c");
    QVERIFY(QDesktopServices::openUrl(site));
    QTRY_VERIFY(QFile::exists(opened));
    QVERIFY(QDesktopServices::openUrl(mail));
    QTRY_COMPARE(missing.size(), 1);
    QCOMPARE(missing[0][0].toUrl(), mail);
    QFile addresses(opened);
    QVERIFY(addresses.open(QFile::ReadOnly));
    QCOMPARE(addresses.readAll(), site.toEncoded() + '\n' + mail.toEncoded() + '\n');

    // without any program: reported to the learner but not logged
    static QString logged;
    const auto log = qInstallMessageHandler(
        [](QtMsgType, const QMessageLogContext &, const QString &line) { logged += line; });
    opener.remove();
    qputenv("PATH", folder.path().toUtf8());
    QDesktopServices::openUrl(mail);
    qInstallMessageHandler(log);
    qputenv("PATH", path);
    QCOMPARE(missing.size(), 2);
    QCOMPARE(logged, "");
}

QTEST_MAIN(TestDesktopServices)
#include "test_desktop_services.moc"
