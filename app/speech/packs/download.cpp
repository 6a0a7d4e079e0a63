#include "download.h"
#include "core/background.h"
#include "core/waiting.h"
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QUrl>

using namespace std::chrono_literals;

constexpr qint64 largestFile = 1 << 30;  // far larger than any voice

/// The target of a redirect, or empty. Rejects redirects from HTTPS to HTTP.
static QByteArray placeIn(const HttpResponse &answer, const QByteArray &address) {
    const QUrl here = QUrl::fromEncoded(address),
               there = here.resolved(QUrl::fromEncoded(answer.header("location")));
    const bool safe = there.scheme() == "https" || there.scheme() == here.scheme();
    return answer.status / 100 == 3 && there != here && safe ? there.toEncoded() : QByteArray();
}

/// A partial file. Chunks are written on another thread in order, so that an interrupted download
/// can be resumed.
struct PartialFile {
    explicit PartialFile(const QString &path) : file(path) {
        if (!file.open(QIODevice::Append | QIODevice::Unbuffered))
            throw std::runtime_error(file.errorString().toStdString());
        here = before = file.size();
    }
    /// Keeps what is there beside the new file, which may be the page of a captive portal: only its
    /// checksum will tell.
    void startAnew() {
        file.close();
        file.setFileName(file.fileName() + ".new");
        file.open(QIODevice::WriteOnly | QIODevice::Unbuffered);
    }
    void write(const QByteArray &piece) {
        if (refused || file.write(piece) == piece.size()) return;
        reason = file.errorString().toStdString();
        refused = true;
    }
    QFile file;
    std::string reason;
    qint64 before, here, whole = 0;
    std::atomic<bool> refused = false;
};

/// Retries after a lost connection with exponential backoff, which restarts whenever data arrives.
Task<> Download::fetch(Run run, QByteArray address, QString path, Progress progress) {
    const QString part = path + ".part";
    QString complete;
    QDir().mkpath(QFileInfo(path).path());
    for (int failures = 0;;) {
        const qint64 before = QFileInfo(part).size();
        complete = co_await attempt(run, address, part, progress);
        if (!complete.isEmpty()) break;
        failures = QFileInfo(part).size() > before ? 0 : failures + 1;
        if (failures > 5)
            throw HttpFailure(HttpFailure::ConnectionError, "The download makes no progress");
        co_await pause(*this, 1s * (1 << failures));
    }
    QFile::remove(path);
    if (!QFile::rename(complete, path))
        throw std::runtime_error("The downloaded file can't be renamed");
}

/// The request for what the file lacks, which writes it there.
HttpRequest Download::requestFor(
    QByteArray address, std::shared_ptr<PartialFile> partial, Progress progress) {
    request_ = {};
    HttpRequest request{.path = address,
        .headers = {{"Accept-Encoding", "identity"}},
        .maxBodySize = std::numeric_limits<qsizetype>::max(),
        .stop = request_.get_token()};
    if (partial->before)
        request.headers.emplaceBack("Range", "bytes=" + QByteArray::number(partial->before) + "-");
    request.onResponse = [this, partial](const HttpResponse &head) {
        if (head.status != 206 && partial->before) {
            partial->here = 0;
            writer_.start([partial] { partial->startAnew(); });
        }
        if (const qint64 coming = head.header("content-length").toLongLong())
            partial->whole = partial->here + coming;
    };
    request.onData = [this, partial, progress](const QByteArray &piece) {
        partial->here += piece.size();
        writer_.start([partial, piece] { partial->write(piece); });
        if (partial->refused || partial->here > largestFile) request_.request_stop();
        progress(partial->here, partial->whole);
    };
    return request;
}

/// Returns the name of the complete file, or nothing if it isn't complete. Throws if the server
/// rejects the request or the disk is full.
Task<QString> Download::attempt(
    Run run, QByteArray address, QString part, Progress progress, int hops) {
    const auto partial =
        co_await inBackground([part] { return std::make_shared<PartialFile>(part); }, writer_);
    std::exception_ptr refusal;
    QByteArray elsewhere;
    bool ended = true, tooLong = false;
    try {
        co_await web_.send(requestFor(address, partial, progress));
    } catch (const HttpFailure &failure) {
        ended = false;
        // the partial file is longer than the file on the server
        tooLong = failure.status() == 416;
        if (failure.answer && hops < 5) elsewhere = placeIn(*failure.answer, address);
        if (!tooLong && elsewhere.isEmpty() &&
            (failure.kind == HttpFailure::BadResponse ||
                failure.kind == HttpFailure::BadCertificate))
            refusal = std::current_exception();
    }
    const bool endless = partial->here > largestFile;
    tooLong |= endless;
    co_await inBackground(
        [partial, tooLong] {
            if (tooLong) partial->file.resize(0);
            partial->file.close();
        },
        writer_);
    if (partial->refused) throw std::runtime_error(partial->reason);
    if (refusal) std::rethrow_exception(refusal);
    if (endless) throw HttpFailure(HttpFailure::Unknown, "The file is too large");
    if (!elsewhere.isEmpty()) co_return co_await attempt(run, elsewhere, part, progress, hops + 1);
    const bool complete =
        ended && partial->here > 0 && (!partial->whole || partial->here == partial->whole);
    co_return complete ? partial->file.fileName() : QString();
}
