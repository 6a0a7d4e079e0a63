#include "download.h"
#include "core/background.h"
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QUrl>

using namespace std::chrono_literals;

constexpr qint64 largestFile = 1 << 30;  // far larger than any voice

static QByteArray headerOf(const HttpResponse &answer, const char *name) {
    for (const auto &[key, value] : answer.headers)
        if (key.compare(name, Qt::CaseInsensitive) == 0) return value;
    return {};
}

/// The target of a redirect, or empty. Rejects redirects from HTTPS to HTTP.
static QByteArray placeIn(const HttpResponse &answer, const QByteArray &address) {
    const QUrl here = QUrl::fromEncoded(address),
               there = here.resolved(QUrl::fromEncoded(headerOf(answer, "location")));
    const bool safe = there.scheme() == "https" || there.scheme() == here.scheme();
    return answer.status / 100 == 3 && there != here && safe ? there.toEncoded() : QByteArray();
}

/// A partial file. Chunks are written on another thread in order, so that an interrupted download
/// can be resumed.
struct Arriving {
    explicit Arriving(const QString &path) : file(path) {
        if (!file.open(QIODevice::Append | QIODevice::Unbuffered))
            throw std::runtime_error(file.errorString().toStdString());
        here = before = file.size();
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
    QDir().mkpath(QFileInfo(path).path());
    for (int inVain = 0;;) {
        const qint64 before = QFileInfo(part).size();
        if (co_await attempt(run, address, part, progress)) break;
        inVain = QFileInfo(part).size() > before ? 0 : inVain + 1;
        if (inVain > 5)
            throw HttpFailure(HttpFailure::ConnectionError, "The download doesn't get on");
        co_await pause(*this, 1s * (1 << inVain));
    }
    QFile::remove(path);
    if (!QFile::rename(part, path))
        throw std::runtime_error("The disk refuses the downloaded file");
}

/// Returns whether the file is complete. Throws if the server rejects the request or the disk is
/// full.
Task<bool> Download::attempt(
    Run run, QByteArray address, QString part, Progress progress, int hops) {
    const auto arriving =
        co_await inBackground([part] { return std::make_shared<Arriving>(part); }, writer_);
    request_ = {};
    HttpRequest request{.path = address,
        .headers = {{"Accept-Encoding", "identity"}},
        .largestBody = std::numeric_limits<qsizetype>::max(),
        .stop = request_.get_token()};
    if (arriving->before)
        request.headers.emplaceBack("Range", "bytes=" + QByteArray::number(arriving->before) + "-");
    request.begin = [this, arriving](const HttpResponse &head) {
        if (head.status != 206 && arriving->before) {  // the server doesn't support resuming
            arriving->here = 0;
            writer_.start([arriving] { arriving->file.resize(0); });
        }
        if (const qint64 coming = headerOf(head, "content-length").toLongLong())
            arriving->whole = arriving->here + coming;
    };
    request.hear = [this, arriving, progress](const QByteArray &piece) {
        arriving->here += piece.size();
        writer_.start([arriving, piece] { arriving->write(piece); });
        if (arriving->refused || arriving->here > largestFile) request_.request_stop();
        progress(arriving->here, arriving->whole);
    };
    std::exception_ptr refusal;
    QByteArray elsewhere;
    bool ended = true, tooLong = false;
    try {
        co_await web_.send(request);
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
    const bool endless = arriving->here > largestFile;
    tooLong |= endless;
    co_await inBackground(
        [arriving, tooLong] {
            if (tooLong) arriving->file.resize(0);
            arriving->file.close();
        },
        writer_);
    if (arriving->refused) throw std::runtime_error(arriving->reason);
    if (refusal) std::rethrow_exception(refusal);
    if (endless) throw HttpFailure(HttpFailure::Unknown, "The file has no end");
    if (!elsewhere.isEmpty()) co_return co_await attempt(run, elsewhere, part, progress, hops + 1);
    co_return ended && arriving->here > 0 &&
        (!arriving->whole || arriving->here == arriving->whole);
}
