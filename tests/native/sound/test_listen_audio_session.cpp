#include "native/desktop.h"
#include "native/sound/listen_audio_session.h"
#include "native/sound/sound_server.h"
#include <QDBusReply>
#include <QtTest>

struct FakeListening : PlaybackControls {
    void play() override { asked += "play"; }
    void pause() override { asked += "pause"; }
    void skipNext() override { asked += "next"; }
    void skipPrevious() override { asked += "previous"; }
    void stopSession() override { asked += "stop"; }
    QStringList asked;
};

/// Records the signals of the media player.
class Panel : public QObject {
    Q_OBJECT
public slots:
    void take(const QString &, const QVariantMap &changed, const QStringList &) { shown = changed; }

public:
    QVariantMap shown;
};

class TestListenAudioSession : public QObject {
    Q_OBJECT
    Desktop desktop_;
    QDBusConnection keys_ = QDBusConnection::connectToBus(
        QString::fromLatin1(qgetenv("DBUS_SESSION_BUS_ADDRESS")), "keys");

private slots:
    void handlesMediaKeys();
    void raisesMinimizedWindow();
    void publishesMetadata();
    void pausesWhenHeadphonesDisconnect();
    void continuesWhenOutputIsSwitched();
    void pausesWhenSoundServerEnds();

private:
    QDBusMessage call(
        const QString &interface, const QString &method, const QVariantList &arguments = {}) {
        auto call = QDBusMessage::createMethodCall(
            "org.mpris.MediaPlayer2.quelta", "/org/mpris/MediaPlayer2", interface, method);
        call.setArguments(arguments);
        QDBusPendingCall answer = keys_.asyncCall(call);
        while (!answer.isFinished()) QTest::qWait(1);
        return answer.reply();
    }
    QVariantMap propertiesOf(const QString &interface) {
        return QDBusReply<QVariantMap>(
            call("org.freedesktop.DBus.Properties", "GetAll", {interface}));
    }
};

void TestListenAudioSession::handlesMediaKeys() {
    FakeListening listening;
    {
        ListenAudioSession session(listening);
        QTRY_VERIFY(desktop_.has("org.mpris.MediaPlayer2.quelta"));
        struct {
            bool playing;
            const char *key;
            QString asks;
        } const cases[] = {{true, "Next", "next"}, {true, "Previous", "previous"},
            {true, "Pause", "pause"}, {true, "PlayPause", "pause"}, {false, "PlayPause", "play"},
            {false, "Play", "play"}, {false, "Stop", "stop"}};
        for (const auto &[playing, key, asks] : cases) {
            session.updateMedia({.playing = playing});
            call("org.mpris.MediaPlayer2.Player", key);
            QTRY_COMPARE(listening.asked, QStringList(asks));
            listening.asked.clear();
        }
    }
    QTRY_VERIFY(!desktop_.has("org.mpris.MediaPlayer2.quelta"));
}

void TestListenAudioSession::raisesMinimizedWindow() {
    FakeListening listening;
    ListenAudioSession session(listening);
    QTRY_VERIFY(desktop_.has("org.mpris.MediaPlayer2.quelta"));
    QWindow window;
    window.setWindowStates(Qt::WindowMaximized | Qt::WindowMinimized);
    window.setVisible(true);
    call("org.mpris.MediaPlayer2", "Raise");
    QTRY_COMPARE(window.windowStates(), Qt::WindowMaximized);
}

void TestListenAudioSession::publishesMetadata() {
    FakeListening listening;
    Panel panel;
    keys_.connect({}, "/org/mpris/MediaPlayer2", "org.freedesktop.DBus.Properties",
        "PropertiesChanged", &panel, SLOT(take(QString, QVariantMap, QStringList)));
    ListenAudioSession session(listening);
    QTRY_VERIFY(desktop_.has("org.mpris.MediaPlayer2.quelta"));
    session.updateMedia(
        {.playing = true, .position = 3, .total = 20, .title = "約束", .meaning = "promise"});
    QTRY_COMPARE(panel.shown.value("PlaybackStatus"), "Playing");
    const auto item = qdbus_cast<QVariantMap>(panel.shown.value("Metadata"));
    QCOMPARE(item.value("xesam:title"), "約束");
    QCOMPARE(item.value("xesam:artist").toStringList(), QStringList("promise"));
    QCOMPARE(item.value("xesam:album"), "Quelta · 3 / 20");

    session.updateMedia({.title = "約束"});
    QCOMPARE(propertiesOf("org.mpris.MediaPlayer2.Player").value("PlaybackStatus"), "Paused");
    QCOMPARE(
        qdbus_cast<QVariantMap>(propertiesOf("org.mpris.MediaPlayer2.Player").value("Metadata"))
            .value("xesam:artist")
            .toStringList(),
        QStringList("Quelta"));
    QCOMPARE(propertiesOf("org.mpris.MediaPlayer2").value("Identity"), "Quelta");
}

void TestListenAudioSession::pausesWhenHeadphonesDisconnect() {
    if (!SoundServer::installed()) QSKIP("pulseaudio is not installed");
    SoundServer server;
    FakeListening listening;
    ListenAudioSession session(listening);
    session.updateMedia({.playing = true});
    QTRY_VERIFY(server.has("Quelta"));
    QTest::qWait(200);  // until the output is known
    QCOMPARE(listening.asked, QStringList());
    server.loseOutput();
    QTRY_COMPARE(listening.asked, QStringList("pause"));
}

void TestListenAudioSession::continuesWhenOutputIsSwitched() {
    if (!SoundServer::installed()) QSKIP("pulseaudio is not installed");
    SoundServer server;
    FakeListening listening;
    ListenAudioSession session(listening);
    session.updateMedia({.playing = true});
    QTRY_VERIFY(server.has("Quelta"));
    QTest::qWait(200);
    const QString headphones = "0";  // index of the first module
    for (const QStringList &step :
        {QStringList{"load-module", "module-null-sink", "sink_name=speakers"},
            {"set-default-sink", "speakers"}, {"unload-module", headphones}}) {
        QCOMPARE(QProcess::execute("pactl", step), 0);
        QTest::qWait(200);
    }
    QCOMPARE(listening.asked, QStringList());
    server.loseOutput();
    QTRY_COMPARE(listening.asked, QStringList("pause"));
}

void TestListenAudioSession::pausesWhenSoundServerEnds() {
    if (!SoundServer::installed()) QSKIP("pulseaudio is not installed");
    FakeListening listening;
    ListenAudioSession session(listening);
    for (int i = 0; i < 2; ++i) {  // the detection continues with the next server
        SoundServer server;
        session.updateMedia({.playing = true});
        QTRY_VERIFY(server.has("Quelta"));
        QTest::qWait(200);
        QCOMPARE(listening.asked, QStringList());
        server.kill();
        QTRY_COMPARE(listening.asked, QStringList("pause"));
        listening.asked.clear();
        session.updateMedia({.playing = false});
        QTest::qWait(200);  // until it has found no other server
    }
}

QTEST_MAIN(TestListenAudioSession)
#include "test_listen_audio_session.moc"
