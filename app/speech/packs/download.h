#pragma once
#include "core/http/http.h"
#include <QThreadPool>

class QFile;

/// Brings large files to this device. What has come stays when the connection is lost or the
/// program ends, and the next attempt goes on from there.
class Download : public QObject {
public:
    /// Tells how much of the file is here; the whole is 0 while nobody knows it.
    using Progress = std::function<void(qint64 here, qint64 whole)>;

    explicit Download(HttpClient &web) : web_(web) { writer_.setMaxThreadCount(1); }
    ~Download() override { stop(); }
    /// Ends with the file in its place. A newer call, or `stop`, overtakes it.
    Task<> fetch(QByteArray address, QString path, Progress progress) {
        return fetch(runs_.start(), address, path, progress);
    }
    void stop() {
        runs_.start();
        request_.request_stop();
    }

private:
    Task<> fetch(Run, QByteArray address, QString path, Progress progress);
    Task<bool> attempt(Run, QByteArray address, QString part, Progress progress, int hops = 0);

    HttpClient &web_;
    LatestOnly runs_;
    std::stop_source request_;
    QThreadPool writer_;
};
