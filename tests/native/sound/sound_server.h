#pragma once
#include <QProcess>
#include <QStandardPaths>
#include <QTemporaryDir>
#include <QTest>
#include <QtEndian>
#include <csignal>
#include <sys/prctl.h>

/// A PulseAudio server with a null output, which records everything that is played.
class SoundServer {
public:
    static bool installed() { return !QStandardPaths::findExecutable("pulseaudio").isEmpty(); }

    SoundServer() {
        qputenv("PULSE_SERVER", "unix:" + QFile::encodeName(folder_.filePath("socket")));
        for (QProcess *process : {&server_, &ear_})
            process->setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGKILL); });
        server_.setStandardErrorFile(QProcess::nullDevice());
        server_.start("pulseaudio",
            {"-n", "--daemonize=no", "--use-pid-file=no", "--exit-idle-time=-1",
                "--high-priority=no", "--realtime=no", "-L",
                "module-null-sink sink_name=headphones rate=8000 channels=1", "-L",
                "module-always-sink", "-L",
                "module-native-protocol-unix auth-anonymous=1 socket=" +
                    folder_.filePath("socket")});
        while (
            !QFile::exists(folder_.filePath("socket")) && server_.state() != QProcess::NotRunning)
            QTest::qWait(10);
        ear_.start("parec",
            {"-d", "headphones.monitor", "--format=s16le", "--rate=8000", "--channels=1",
                "--latency-msec=10"});
        ear_.waitForReadyRead(-1);
    }
    ~SoundServer() {
        for (QProcess *process : {&ear_, &server_}) {
            process->kill();
            process->waitForFinished(-1);
        }
    }
    bool has(const QByteArray &client) const {
        QProcess list;
        list.start("pactl", {"list", "clients"});
        list.waitForFinished(-1);
        return list.readAllStandardOutput().contains(client);
    }
    void loseOutput() { QProcess::execute("pactl", {"unload-module", "module-null-sink"}); }
    void kill() { server_.kill(); }

    /// Duration of each sample level in milliseconds.
    QMap<int, double> heard() {
        ear_.waitForReadyRead(500);
        recorded_ += ear_.readAllStandardOutput();
        QMap<int, double> levels;
        for (const int level : std::span(
                 reinterpret_cast<const qint16_le *>(recorded_.constData()), recorded_.size() / 2))
            levels[level] += 1 / 8.0;
        levels.remove(0);
        return levels;
    }

private:
    QTemporaryDir folder_;
    QProcess server_, ear_;
    QByteArray recorded_;
};
