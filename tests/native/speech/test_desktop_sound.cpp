#include "native/speech/wav_sink.h"
#include "result_of.h"
#include <QProcess>
#include <QTemporaryDir>
#include <QtEndian>
#include <QtTest>
#include <csignal>
#include <sys/prctl.h>

static void endsWithTheTest() { prctl(PR_SET_PDEATHSIG, SIGKILL); }

/// A sound server of the test's own, whose only output nobody hears. It keeps what was played there.
class SoundServer {
public:
    SoundServer() {
        qputenv("PULSE_SERVER", "unix:" + QFile::encodeName(folder_.filePath("socket")));
        for (QProcess *process : {&server_, &ear_}) process->setChildProcessModifier(endsWithTheTest);
        server_.setStandardErrorFile(QProcess::nullDevice());
        server_.start("pulseaudio", {"-n", "--daemonize=no", "--use-pid-file=no", "--exit-idle-time=-1", "--high-priority=no", "--realtime=no",
                                     "-L", "module-null-sink sink_name=headphones rate=8000 channels=1", "-L", "module-always-sink",
                                     "-L", "module-native-protocol-unix auth-anonymous=1 socket=" + folder_.filePath("socket")});
        while (!QFile::exists(folder_.filePath("socket")) && server_.state() != QProcess::NotRunning) QTest::qWait(10);
        ear_.start("parec", {"-d", "headphones.monitor", "--format=s16le", "--rate=8000", "--channels=1", "--latency-msec=10"});
        ear_.waitForReadyRead();
    }
    ~SoundServer() {
        for (QProcess *process : {&ear_, &server_}) {
            process->kill();
            process->waitForFinished();
        }
    }
    void loseOutput() { QProcess::execute("pactl", {"unload-module", "module-null-sink"}); }
    void kill() { server_.kill(); }

    /// How many milliseconds of each level were heard.
    QMap<int, double> heard() {
        ear_.waitForReadyRead(500);
        recorded_ += ear_.readAllStandardOutput();
        QMap<int, double> levels;
        for (const int level : std::span(reinterpret_cast<const qint16_le *>(recorded_.constData()), recorded_.size() / 2)) levels[level] += 1 / 8.0;
        levels.remove(0);
        return levels;
    }

private:
    QTemporaryDir folder_;
    QProcess server_, ear_;
    QByteArray recorded_;
};

/// A sound whose samples are all the same.
static QByteArray sound(int level, int milliseconds) {
    const qint16_le sample(level);
    QByteArray wav = "RIFF----WAVEfmt " + QByteArray::fromHex("10000000" "0100" "0100" "401f0000" "803e0000" "0200" "1000") + "data----";
    for (int i = 0; i < 8 * milliseconds; ++i) wav.append(reinterpret_cast<const char *>(&sample), 2);
    return wav;
}

class TestDesktopSound : public QObject {
    Q_OBJECT
private slots:
    void init();
    void playsToTheEnd();
    void cutsOffWhatWasPlayedBefore();
    void tellsWhenTheLastOutputIsGone();
    void tellsWhenTheServerIsGone();
    void tellsWhatItCantPlay();
};

void TestDesktopSound::init() {
    if (QStandardPaths::findExecutable("pulseaudio").isEmpty()) QSKIP("pulseaudio is not installed");
}

void TestDesktopSound::playsToTheEnd() {
    SoundServer server;
    DesktopWavSink sink;
    const Task<> playing = resultOf(sink.play(sound(8000, 1500)));
    QVERIFY(!playing.settled());
    resultOf(playing);
    QTRY_VERIFY(server.heard()[8000] > 1450);  // this server swallows the first moment
    QVERIFY(server.heard()[8000] <= 1500);
}

void TestDesktopSound::cutsOffWhatWasPlayedBefore() {
    SoundServer server;
    DesktopWavSink sink;
    const Task<> first = resultOf(sink.play(sound(4000, 60'000)));
    const Task<> second = resultOf(sink.play(sound(8000, 60'000)));
    resultOf(first);
    QTRY_VERIFY(server.heard()[8000] > 200);
    QVERIFY(!second.settled());
    sink.stop();
    resultOf(second);
    QCOMPARE(server.heard().keys(), (QList{4000, 8000}));  // never both at once
}

void TestDesktopSound::tellsWhenTheLastOutputIsGone() {
    SoundServer server;
    DesktopWavSink sink;
    const Task<> playing = resultOf(sink.play(sound(8000, 60'000)));
    server.loseOutput();
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(playing));
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(resultOf(sink.play(sound(8000, 100)))));
}

void TestDesktopSound::tellsWhenTheServerIsGone() {
    DesktopWavSink sink;
    {
        SoundServer server;
        const Task<> playing = resultOf(sink.play(sound(8000, 60'000)));
        server.kill();
        QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(playing));
    }
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(resultOf(sink.play(sound(8000, 100)))));
    SoundServer next;
    resultOf(resultOf(sink.play(sound(8000, 100))));
}

void TestDesktopSound::tellsWhatItCantPlay() {
    SoundServer server;
    DesktopWavSink sink;
    for (const QByteArray &wav : {QByteArray(), QByteArray("RIFF"), QByteArray(100, 'x'), QByteArray("RIFF") + QByteArray(100, '\0')})
        QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(resultOf(sink.play(wav))));
}

QTEST_GUILESS_MAIN(TestDesktopSound)
#include "test_desktop_sound.moc"
