/*
 * Mirrors appearance settings of the desktop, which the settings portal offers on D-Bus. The
 * constructor subscribes to changes and then reads the present values; both ways end in take(),
 * which stores a value and emits changed(). A new logical resolution of a screen emits the same
 * signal, since textScale() is computed from the screen as well as from the setting. If the portal
 * can't be reached, the defaults remain.
 */
#include "system_appearance.h"
#include "desktop_service.h"
#include <QDBusArgument>
#include <QDBusConnection>
#include <QGuiApplication>
#include <QScreen>

constexpr auto service = "org.freedesktop.portal.Desktop", path = "/org/freedesktop/portal/desktop",
               interface = "org.freedesktop.portal.Settings";
constexpr auto appearance = "org.freedesktop.appearance", gnome = "org.gnome.desktop.interface";

SystemAppearance::SystemAppearance() {
    // required by the D-Bus connection, which looks up the type by name
    qRegisterMetaType<QDBusVariant>();
    // Subscribed before the read, so that a change between the two isn't missed.
    QDBusConnection::sessionBus().connect(service, path, interface, "SettingChanged", this,
        SLOT(take(QString, QString, QDBusVariant)));
    read().detach();
    const auto follow = [this](const QScreen *screen) {
        connect(screen, &QScreen::logicalDotsPerInchChanged, this, &SystemAppearance::changed);
    };
    // The screens that exist already don't emit screenAdded, so they are followed here.
    for (const QScreen *screen : QGuiApplication::screens()) follow(screen);
    connect(qGuiApp, &QGuiApplication::screenAdded, this, follow);
}

/// Most desktops multiply the scale of all X11 programs by the text size. Then only the scale of
/// the screen is left without it, which is an integer there.
double SystemAppearance::textScale() const {
    // With a text size of 1.25, a ratio of 2.5 leaves 2, an integer, so the desktop has applied it
    // and the result is 1. A ratio of 2 leaves 1.6, and the result is 1.25.
    const double ofScreen = QGuiApplication::primaryScreen()->devicePixelRatio() / textScale_;
    const bool isApplied = ofScreen > 0.9 && std::abs(ofScreen - std::round(ofScreen)) < 0.02;
    return isApplied ? 1 : textScale_;
}

Task<> SystemAppearance::read() {
    auto call = QDBusMessage::createMethodCall(service, path, interface, "ReadAll");
    call.setArguments({QStringList{appearance, gnome}});
    try {
        const QVariantList answer = co_await callDBus(*this, call);
        const auto groups = qdbus_cast<QMap<QString, QVariantMap>>(answer.value(0));
        for (const auto &[group, values] : groups.asKeyValueRange())
            for (const auto &[key, value] : values.asKeyValueRange())
                take(group, key, QDBusVariant(value));
    } catch (const DBusFailure &) {}
}

void SystemAppearance::take(const QString &group, const QString &key, const QDBusVariant &value) {
    if (group == appearance && key == "color-scheme") dark_ = value.variant().toUInt() == 1;
    else if (group == appearance && key == "reduced-motion")
        reducedMotion_ = value.variant().toUInt() == 1;
    else if (group == gnome && key == "enable-animations") animations_ = value.variant().toBool();
    else if (group == gnome && key == "text-scaling-factor")
        textScale_ = std::clamp(value.variant().toDouble(), 0.5, 3.0);
    else { return; }
    // Reached for the four known keys, even if the value is the same as before.
    emit changed();
}
