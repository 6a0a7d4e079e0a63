#pragma once
#include <QCoreApplication>
#include <QProcess>
#include <csignal>
#include <sys/prctl.h>

/// A process that ends with the test.
class ChildProcess : public QProcess {
public:
    ChildProcess(const QString &program, const QStringList &arguments) {
        setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGKILL); });
        start(program, arguments);
        if (!waitForStarted()) qFatal("%s does not start", qPrintable(program));
    }
    ~ChildProcess() override {
        kill();
        waitForFinished(-1);
    }
    QByteArray nextLine() {
        while (!canReadLine())
            if (!waitForReadyRead(20000))
                qFatal("%s %s. %s", qPrintable(program()),
                    state() == Running ? "is silent" : "has ended",
                    readAllStandardError().constData());
        return readLine().trimmed();
    }
};

/// A virtual screen with a window manager. Must be created before the application.
class VirtualScreen {
public:
    VirtualScreen() {
        qputenv("DISPLAY", ":" + server_.nextLine());
        qputenv("QT_QPA_PLATFORM", "xcb");
        // Windows that are opened during the start of the manager may never be shown.
        manager_ =
            std::make_unique<ChildProcess>("openbox", QStringList{"--startup", "echo ready"});
        manager_->nextLine();
    }

private:
    ChildProcess server_{
        "Xvfb", {"-displayfd", "1", "-screen", "0", "1600x1000x24", "-nolisten", "tcp"}};
    std::unique_ptr<ChildProcess> manager_;
};

/// The small game, controlled by the test.
class PlayedGame : public ChildProcess {
public:
    static QString program() { return QCoreApplication::applicationDirPath() + "/small_game"; }
    explicit PlayedGame(const QStringList &kind = {}, const QString &name = program())
        : ChildProcess(name, kind) {
        nextLine();
    }
    /// Returns when the line is displayed.
    void say(const QString &line) {
        write(line.toUtf8() + '\n');
        while (!nextLine().startsWith("shown")) {}
    }
};
