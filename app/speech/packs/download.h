#pragma once
#include "core/http/http.h"
#include <QThreadPool>

struct PartialFile;

/// Downloads large files. After a lost connection or a restart it resumes the partial file.
class Download : public QObject {
public:
    /// Called with the size of the partial file and of the whole file, or 0 if that is unknown.
    using Progress = std::function<void(qint64 here, qint64 whole)>;

    explicit Download(HttpClient &web) : web_(web) { writer_.setMaxThreadCount(1); }
    ~Download() override { stop(); }
    /// Completes when the file has been moved to `path`. A newer call, or `stop`, cancels it.
    Task<> fetch(QByteArray address, QString path, Progress progress) {
        return fetch(runs_.start(), address, path, progress);
    }
    void stop() {
        runs_.cancel();
        request_.request_stop();
    }

private:
    Task<> fetch(Run, QByteArray address, QString path, Progress progress);
    HttpRequest requestFor(
        QByteArray address, std::shared_ptr<PartialFile> partial, Progress progress);
    Task<QString> attempt(Run, QByteArray address, QString part, Progress progress, int hops = 0);

    HttpClient &web_;
    LatestOnly runs_;
    std::stop_source request_;
    QThreadPool writer_;
};
