// How Quelta starts, beside an empty window of Qt. Both are started in turn, so that whatever else
// the machine does meets both.
#include "devserver/dev_server.h"
#include <QCoreApplication>
#include <QElapsedTimer>
#include <QProcess>
#include <QTemporaryDir>
#include <cstdio>

/// A program from its start on.
class Start {
public:
    explicit Start(const QString &program, const QStringList &arguments = {}) {
        QElapsedTimer clock;
        clock.start();
        process_.start(QCoreApplication::applicationDirPath() + "/" + program, arguments);
        if (!process_.waitForReadyRead(20000))
            qFatal("%s shows nothing: %s", qPrintable(program),
                process_.readAllStandardError().constData());
        frame = double(clock.nsecsElapsed()) / 1e6;
    }
    ~Start() {
        process_.kill();
        process_.waitForFinished(-1);
    }
    /// What it tells at the end: its memory in MB, and how long the screen stood still at most.
    std::pair<double, double> later() {
        process_.waitForFinished(20000);
        const auto last = process_.readAllStandardOutput().trimmed().split('\n').last().split(' ');
        if (last.size() != 2) qFatal("A start ended too soon");
        return {last[0].toDouble() / 1024, last[1].toDouble()};
    }
    double frame;

private:
    QProcess process_;
};

static double median(std::vector<double> values) {
    std::nth_element(values.begin(), values.begin() + values.size() / 2, values.end());
    return values[values.size() / 2];
}

static void compare(const char *what, const char *unit, double empty, double quelta) {
    std::printf("%s: empty window %.0f %s, Quelta %.0f %s, ratio %.2f (at most 1.6)\n", what, empty,
        unit, quelta, unit, quelta / empty);
}

int main(int count, char **arguments) {
    QCoreApplication program(count, arguments);
    DevServer server;
    qputenv("QUELTA_SERVER", QByteArray::fromStdString(server.url()));
    const QTemporaryDir folder;
    // of the quickest starts: whatever else the machine does only adds to them
    double empty = 1e9, login = 1e9;
    for (int round = 0; round < 40; ++round) {
        empty = std::min(empty, Start("start_empty").frame);
        login = std::min(login, Start("start_login", {folder.path()}).frame);
    }
    compare("First frame of the sign-in", "ms", empty, login);

    std::vector<double> memory, standstill;
    for (int round = 0; round < 7; ++round) {
        const auto [resident, longest] = Start("start_login", {folder.path()}).later();
        memory.push_back(resident), standstill.push_back(longest);
    }
    compare("Memory there", "MB", Start("start_empty").later().first, median(memory));
    std::printf("Longest standstill in the second after: %.1f ms, ratio %.2f (at most 1)\n",
        median(standstill), median(standstill) / 8);
}
