#include "single_instance.h"
#include <QDeadlineTimer>
#include <QDir>
#include <QLocalSocket>
#include <QThread>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

using namespace std::chrono_literals;

static int openFolder(const QString &folder) {
    QDir().mkpath(folder);
    return ::open(QFile::encodeName(folder).constData(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
}

SingleInstance::SingleInstance(const QString &folder)
    : path_(folder), folder_(openFolder(folder)), socketName_(folder + "/door") {
    server_.setSocketOptions(QLocalServer::UserAccessOption);
    connect(&server_, &QLocalServer::newConnection, this, &SingleInstance::receive);
    connect(&watcher_, &QFileSystemWatcher::directoryChanged, &check_, qOverload<>(&QTimer::start));
}
SingleInstance::~SingleInstance() { ::close(folder_); }

SingleInstance::Outcome SingleInstance::begin(const QString &location) {
    // the other instance may be starting or ending right now, which takes a slow computer a while
    for (QDeadlineTimer timeout(15s); !timeout.hasExpired(); QThread::msleep(50)) {
        if (lockFolder()) {
            listen();
            return Begun;
        }
        if (forwardLocation(location, int(timeout.remainingTime()))) return HandedOver;
    }
    return Unanswered;
}

/// Succeeds if the folder can't be opened, for example on a full disk: that must not prevent the
/// start.
bool SingleInstance::lockFolder() const {
    return ::flock(folder_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

void SingleInstance::receive() {
    QLocalSocket *other = server_.nextPendingConnection();
    connect(other, &QLocalSocket::disconnected, other, &QObject::deleteLater);
    connect(other, &QLocalSocket::readyRead, this, [this, other] {
        if (!other->canReadLine()) return;
        emit opened(QString::fromUtf8(other->readLine().chopped(1)));
        other->write("\n");
    });
}

void SingleInstance::listen() {
    QLocalServer::removeServer(socketName_);  // left by a killed instance
    server_.listen(socketName_);
    watcher_.addPath(path_);
}

/// A program that cleans the disk may have deleted the folder, and the lock with it.
void SingleInstance::checkFolder() {
    if (server_.isListening() && !QFile::exists(socketName_)) {
        server_.close();
        watcher_.removePath(path_);
        ::close(folder_);
        folder_ = openFolder(path_);
        if (lockFolder()) listen();
    }
    emit folderChanged();
}

bool SingleInstance::forwardLocation(const QString &location, int timeout) const {
    QLocalSocket other;
    other.connectToServer(socketName_);
    if (!other.waitForConnected(timeout)) return false;
    other.write(location.toUtf8() + '\n');
    return other.waitForReadyRead(timeout);
}
