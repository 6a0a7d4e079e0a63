#include "external_programs.h"
#include <QDeadlineTimer>
#include <QDesktopServices>
#include <QProcess>
#include <QStandardPaths>
#include <unistd.h>

static constexpr auto schemes = {"https", "http", "mailto"};

ExternalPrograms::ExternalPrograms() {
    for (const char *scheme : schemes) QDesktopServices::setUrlHandler(scheme, this, "open");
}

ExternalPrograms::~ExternalPrograms() {
    for (const char *scheme : schemes) QDesktopServices::unsetUrlHandler(scheme);
}

/// Replaces Qt's own implementation, which ignores the failure of xdg-open and logs the complete
/// URL, with private data such as search terms.
void ExternalPrograms::open(const QUrl &address) {
    const QString opener = QStandardPaths::findExecutable("xdg-open");
    if (opener.isEmpty()) return emit missing(address);
    // xdg-open may become the browser itself, and run longer than Quelta
    auto *program = new QProcess;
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
