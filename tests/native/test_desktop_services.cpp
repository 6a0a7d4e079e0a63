#include "desktop_file_chooser.h"
#include "native/system_appearance.h"
#include "native/wake_lock.h"
#include "native/desktop.h"
#include <QDBusContext>
#include <QDBusMessage>
#include <QDBusMetaType>
#include <QtTest>

/// Plays the service that turns the screen off, and writes down what it is asked.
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

/// Plays the desktop's settings.
class Settings : public QObject {
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.freedesktop.portal.Settings")
public slots:
    Groups ReadAll(const QStringList &) {
        return {{"org.freedesktop.appearance", {{"color-scheme", 1u}}},
            {"org.gnome.desktop.interface", {{"enable-animations", true}}}};
    }
};

/// Plays the window in which files are chosen.
class FileChooser : public QObject, QDBusContext {
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.freedesktop.portal.FileChooser")
public:
    QString title, place;
public slots:
    QDBusObjectPath OpenFile(const QString &, const QString &title, const QVariantMap &options) {
        this->title = title;
        place = "/org/freedesktop/portal/desktop/request/" +
            message().service().mid(1).replace('.', '_') + '/' + options["handle_token"].toString();
        return QDBusObjectPath(place);
    }
};

class TestDesktopServices : public QObject {
    Q_OBJECT
    Desktop desktop_;

private slots:
    void withoutServicesNothingFails();
    void keepsTheScreenOnWhileNeeded();
    void followsTheDesktopsAppearance();
    void letsFilesBeChosenAsInOtherPrograms();
};

void TestDesktopServices::withoutServicesNothingFails() {
    int failures = 0;
    const auto before = std::exchange(unhandledFailure, [&](auto) { ++failures; });
    SystemAppearance appearance;
    WakeLock lock;
    lock.need("settings", true);
    QTest::qWait(100);
    QVERIFY(!appearance.dark() && !appearance.reducedMotion());
    QCOMPARE(failures, 0);
    unhandledFailure = before;
}

void TestDesktopServices::keepsTheScreenOnWhileNeeded() {
    ScreenSaver saver;
    QVERIFY(desktop_.offer("org.freedesktop.ScreenSaver", "/org/freedesktop/ScreenSaver", saver));
    std::optional<WakeLock> lock(std::in_place);
    lock->need("settings", true);
    lock->need("download", true);
    QTRY_COMPARE(saver.locks.size(), 1);
    lock->need("settings", false);
    QTest::qWait(30);
    QCOMPARE(saver.locks.size(), 1);
    lock->need("download", false);
    QTRY_COMPARE(saver.locks.size(), 0);
    QTest::qWait(30);  // until the lock knows

    lock->need("settings", true);  // changes its mind before the desktop has answered
    lock->need("settings", false);
    QTRY_COMPARE(saver.given, 2u);
    QTRY_COMPARE(saver.locks.size(), 0);

    lock->need("settings", true);
    QTRY_COMPARE(saver.locks.size(), 1);
    QTest::qWait(30);
    lock.reset();
    QTRY_COMPARE(saver.locks.size(), 0);
}

void TestDesktopServices::followsTheDesktopsAppearance() {
    qDBusRegisterMetaType<Groups>();
    Settings settings;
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
    const int before = changes.size();
    change("org.gnome.desktop.interface", "font-name", "Sans 11");
    change("org.freedesktop.appearance", "reduced-motion", 1u);
    QTRY_VERIFY(appearance.reducedMotion());
    QCOMPARE(changes.size(), before + 1);
}

void TestDesktopServices::letsFilesBeChosenAsInOtherPrograms() {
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
}

QTEST_GUILESS_MAIN(TestDesktopServices)
#include "test_desktop_services.moc"
