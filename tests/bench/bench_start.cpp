// How Quelta starts, beside an empty window of Qt. Both are started in turn, so that whatever else the machine does meets both.
#include "devserver/dev_server.h"
#include <QCoreApplication>
#include <QElapsedTimer>
#include <QProcess>
#include <QTemporaryDir>
#include <cstdio>

struct Start { double frame = 0, resident = 0, standstill = 0; };

static Start startOf(const QString &program, const QStringList &arguments) {
    QProcess process;
    QElapsedTimer clock;
    clock.start();
    process.start(QCoreApplication::applicationDirPath() + "/" + program, arguments);
    Start measured;
    process.waitForReadyRead(20000);
    measured.frame = double(clock.nsecsElapsed()) / 1e6;
    process.waitForFinished(20000);
    const auto last = process.readAllStandardOutput().trimmed().split('\n').last().split(' ');
    if (last.size() == 2) measured.resident = last[0].toDouble() / 1024, measured.standstill = last[1].toDouble();
    return measured;
}

static double median(std::vector<double> values) {
    std::nth_element(values.begin(), values.begin() + values.size() / 2, values.end());
    return values[values.size() / 2];
}

int main(int count, char **arguments) {
    QCoreApplication program(count, arguments);
    DevServer server;
    qputenv("QUELTA_SERVER", QByteArray::fromStdString(server.url()));
    const QTemporaryDir folder;
    std::vector<double> frame[2], resident[2], standstill;
    for (int round = 0; round < 12; ++round) {
        const Start empty = startOf("start_empty", {}), login = startOf("start_login", {folder.path()});
        if (round == 0) continue;  // reads everything from the disk
        frame[0].push_back(empty.frame), frame[1].push_back(login.frame);
        resident[0].push_back(empty.resident), resident[1].push_back(login.resident);
        standstill.push_back(login.standstill);
    }
    const auto compare = [](const char *what, const char *unit, auto &values) {
        std::printf("%s: empty window %.0f %s, Quelta %.0f %s, ratio %.2f (at most 2)\n", what, median(values[0]), unit, median(values[1]), unit,
                    median(values[1]) / median(values[0]));
    };
    compare("First frame of the sign-in", "ms", frame);
    compare("Memory there", "MB", resident);
    std::printf("Longest standstill in the second after: %.1f ms, ratio %.2f (at most 1)\n", median(standstill), median(standstill) / 8);
}
