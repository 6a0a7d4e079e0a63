// The start of Quelta, compared with an empty Qt window. Both are started alternately, so that
// other load affects both.
#include "devserver/dev_server.h"
#include "measure.h"
#include <QCoreApplication>
#include <QProcess>
#include <QTemporaryDir>

/// A started program.
class Start {
public:
    explicit Start(const QString &program, const QStringList &arguments = {}) {
        const double begin = wallTime();
        process_.start(QCoreApplication::applicationDirPath() + "/" + program, arguments);
        if (!process_.waitForReadyRead(20000))
            qFatal("%s shows nothing: %s", qPrintable(program),
                process_.readAllStandardError().constData());
        frame = wallTime() - begin;
    }
    ~Start() {
        process_.kill();
        process_.waitForFinished(-1);
    }
    /// The memory usage in MB, and how long the UI thread was blocked after the first frame.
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

int main(int count, char **arguments) {
    QCoreApplication program(count, arguments);
    DevServer server;
    qputenv("QUELTA_SERVER", QByteArray::fromStdString(server.url()));
    const QTemporaryDir folder;
    // minimum of several runs, since other load only adds to it
    double empty = 1e9, login = 1e9;
    for (int round = 0; round < 40; ++round) {
        empty = std::min(empty, Start("start_empty").frame);
        login = std::min(login, Start("start_login", {folder.path()}).frame);
    }
    const Measurement start{"an empty window", empty};
    compare({"First frame of the sign-in", login}, start, 1.6);

    std::vector<double> memory, blocked;
    for (int round = 0; round < 7; ++round) {
        const auto [resident, longest] = Start("start_login", {folder.path()}).later();
        memory.push_back(resident), blocked.push_back(longest);
    }
    compare({"Memory there", median(memory), "MB"},
        {"an empty window", Start("start_empty").later().first, "MB"}, 1.6);
    compare({"The second after blocks the UI thread for", median(blocked)}, start, 0.08);
}
