// Finding the words of the longest text that can be pasted: the CPU time, including the server's,
// and how long the UI thread is blocked.
#include "features/scan/scan_view_model.h"
#include "learner.h"
#include "measure.h"
#include "session.h"

static QString longestText() {
    QFile file("tests/devserver/sentences.txt");
    if (!file.open(QFile::ReadOnly)) qFatal("The sentences are missing");
    QString text;
    for (const QString &line : QString::fromUtf8(file.readAll()).split('\n'))
        if (!line.startsWith('#')) text += line.section('|', 0, 0) + '\n';
    return text.left(ScanViewModel::maximumLength());
}

int main(int count, char **arguments) {
    QGuiApplication program(count, arguments);
    const Measurement page = pageOfText();
    DevServer server;
    Learner learner(server, Demo);
    const QString text = longestText();
    const auto findWords = [&] {
        ScanViewModel scan(
            *learner.app->session, *learner.app->platform.host, ScanEntryMode::Text, text);
        if (!waitUntil([&] { return scan.state().phase == ScanPhase::Preview; }))
            qFatal("No words were found");
    };
    const QString what = QString("Finding the words of %1 letters").arg(text.size());
    compare({what, quickest(findWords, processTime)}, page, 200);
    double blocked = 1e9;
    for (int run = 0; run < 5; ++run) blocked = std::min(blocked, longestBlock(findWords));
    compare({what + " blocks the UI thread for", blocked}, page, 10);
}
