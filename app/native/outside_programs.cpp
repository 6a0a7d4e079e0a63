#include "outside_programs.h"
#include <QDeadlineTimer>
#include <QDesktopServices>
#include <QProcess>
#include <QStandardPaths>
#include <unistd.h>

static constexpr auto schemes = {"https", "http", "mailto"};

OutsidePrograms::OutsidePrograms() {
    for (const char *scheme : schemes) QDesktopServices::setUrlHandler(scheme, this, "open");
}

OutsidePrograms::~OutsidePrograms() {
    for (const char *scheme : schemes) QDesktopServices::unsetUrlHandler(scheme);
}

/// Qt itself starts this command too, but doesn't hear that it found nothing. Where it can't start
/// one, it writes the whole address to the log: with it, what somebody shares or looks for.
void OutsidePrograms::open(const QUrl &address) {
    const QString opener = QStandardPaths::findExecutable("xdg-open");
    if (opener.isEmpty()) return emit missing(address);
    auto *program = new QProcess;  // perhaps the browser itself, which stays open after Quelta
    program->setChildProcessModifier([] { setsid(); });
    program->setStandardInputFile(QProcess::nullDevice());
    program->setStandardOutputFile(QProcess::nullDevice());
    program->setStandardErrorFile(QProcess::nullDevice());
    const QDeadlineTimer opening(std::chrono::seconds(20));
    connect(program, &QProcess::finished, this, [=, this](int code) {
        if (code && !opening.hasExpired()) emit missing(address);
    });
    connect(program, &QProcess::errorOccurred, this, [=, this](QProcess::ProcessError error) {
        if (error == QProcess::FailedToStart) program->deleteLater(), emit missing(address);
    });
    connect(program, &QProcess::finished, program, &QObject::deleteLater);
    program->start(opener, {address.toString(QUrl::FullyEncoded)});
}
