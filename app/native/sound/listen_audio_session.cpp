#include "listen_audio_session.h"
#include "core/background.h"
#include "native/window_system.h"
#include "sound_library.h"
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QDBusVariant>
#include <QGuiApplication>

constexpr auto path = "/org/mpris/MediaPlayer2", service = "org.mpris.MediaPlayer2.quelta",
               player = "org.mpris.MediaPlayer2.Player";
constexpr auto propertiesInterface = "org.freedesktop.DBus.Properties";

static void askBus(const QString &method, const QVariantList &arguments) {
    auto call = QDBusMessage::createMethodCall(
        "org.freedesktop.DBus", "/org/freedesktop/DBus", "org.freedesktop.DBus", method);
    call.setArguments(arguments);
    QDBusConnection::sessionBus().send(call);
}

ListenAudioSession::ListenAudioSession(PlaybackControls &listening) : listening_(listening) {
    QDBusConnection::sessionBus().registerVirtualObject(path, this);
    askBus("RequestName", {service, 0u});
}

ListenAudioSession::~ListenAudioSession() {
    end_.request_stop();
    askBus("ReleaseName", {service});
    QDBusConnection::sessionBus().unregisterObject(path);
}

void ListenAudioSession::updateMedia(const ListenMedia &media) {
    if (media.playing && !media_.playing) pauseWithoutHeadphones().detach();
    media_ = media;
    auto changed = QDBusMessage::createSignal(path, propertiesInterface, "PropertiesChanged");
    changed.setArguments({player, properties(player), QStringList()});
    QDBusConnection::sessionBus().send(changed);
}

QVariantMap ListenAudioSession::properties(const QString &interface) const {
    if (interface != player)
        return {{"Identity", "Quelta"}, {"CanRaise", true}, {"CanQuit", false},
            {"HasTrackList", false}, {"SupportedUriSchemes", QStringList()},
            {"SupportedMimeTypes", QStringList()}};
    const QVariantMap item{
        {"mpris:trackid", QVariant::fromValue(QDBusObjectPath("/quelta/listen"))},
        {"xesam:title", media_.title},
        {"xesam:artist", QStringList{media_.meaning.isEmpty() ? "Quelta" : media_.meaning}},
        {"xesam:album", QString("Quelta · %1 / %2").arg(media_.position).arg(media_.total)}};
    return {{"PlaybackStatus", media_.playing ? "Playing" : "Paused"}, {"Metadata", item},
        {"Position", 0ll}, {"Volume", 1.0}, {"Rate", 1.0}, {"MinimumRate", 1.0},
        {"MaximumRate", 1.0}, {"CanControl", true}, {"CanPlay", true}, {"CanPause", true},
        {"CanGoNext", true}, {"CanGoPrevious", true}, {"CanSeek", false}};
}

bool ListenAudioSession::handleMessage(const QDBusMessage &message, const QDBusConnection &bus) {
    const QString asked = message.member(), interface = message.arguments().value(0).toString(),
                  name = message.arguments().value(1).toString();
    QVariantList answer;
    // asynchronous, since the command may destroy this
    if (message.interface() != propertiesInterface)
        QMetaObject::invokeMethod(this, [this, asked] { execute(asked); }, Qt::QueuedConnection);
    else if (asked == "GetAll") answer += properties(interface);
    else if (asked == "Get" && properties(interface).contains(name))
        answer += QVariant::fromValue(QDBusVariant(properties(interface)[name]));
    else return false;
    return bus.send(message.createReply(answer));
}

void ListenAudioSession::execute(const QString &command) {
    if (command == "Next") listening_.skipNext();
    else if (command == "Previous") listening_.skipPrevious();
    else if (command == "Stop") listening_.stopSession();
    else if (command == "Pause" || (command == "PlayPause" && media_.playing)) listening_.pause();
    else if (command == "Play" || command == "PlayPause") listening_.play();
    else if (command == "Raise")
        for (QWindow *window : QGuiApplication::topLevelWindows())
            if (window->type() == Qt::Window) raiseAndActivate(*window);  // no overlay of a game
}

Task<> ListenAudioSession::pauseWithoutHeadphones() {
    if (std::exchange(detectsHeadphones_, true)) co_return;
    try {
        for (;;) {
            co_await inBackground(
                [stop = end_.get_token()] {
                    soundLibrary<AwaitLostOutput>("awaitLostOutput")(stop);
                },
                thread_);
            listening_.pause();
        }
    } catch (const std::exception &) {  // no sound server: the next playback tries again
        detectsHeadphones_ = false;
    }
}
