#include "core/http/curl_plugin.h"
#include "connections.h"
#include <atomic>
#include <curl/curl.h>
#include <list>
#include <mutex>
#include <thread>

using namespace std::chrono;

namespace {

constexpr qsizetype largestFailure = 64 << 10;

HttpFailure::Kind kindOf(CURLcode code) {
    switch (code) {
    // The connect timeout is the only one that curl is given.
    case CURLE_OPERATION_TIMEDOUT: return HttpFailure::ConnectionTimeout;
    case CURLE_PEER_FAILED_VERIFICATION:
    case CURLE_SSL_INVALIDCERTSTATUS:
    case CURLE_SSL_ISSUER_ERROR: return HttpFailure::BadCertificate;
    case CURLE_COULDNT_RESOLVE_PROXY:
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_CONNECT:
    case CURLE_SSL_CONNECT_ERROR:
    case CURLE_SEND_ERROR:
    case CURLE_RECV_ERROR:
    case CURLE_GOT_NOTHING:
    case CURLE_HTTP2:
    case CURLE_HTTP2_STREAM:
    case CURLE_PARTIAL_FILE: return HttpFailure::ConnectionError;
    default: return HttpFailure::Unknown;
    }
}

/// A running request.
class Transfer {
public:
    Transfer(HttpRequest request, Promise<HttpResponse> result, std::function<void()> wake,
        Connections &connections)
        : request_(std::move(request)),
          result_(std::move(result)),
          wake_(std::move(wake)),
          wakeOnCancel_(request_.stop, wake_),
          connections_(connections) {
        set(CURLOPT_URL, request_.path.constData());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        // a proxy can't reach this computer's own servers
        const QByteArray others =
            qgetenv(qEnvironmentVariableIsSet("no_proxy") ? "no_proxy" : "NO_PROXY");
        if (others != "*") set(CURLOPT_NOPROXY, ("localhost,127.0.0.1," + others).constData());
        // with the name and the encryption, which takes several round trips
        set(CURLOPT_CONNECTTIMEOUT_MS, 30000L);
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_QUICK_EXIT, 1L);  // doesn't wait for a pending DNS lookup
        set(CURLOPT_ACCEPT_ENCODING, "");
        set(CURLOPT_WRITEFUNCTION, receive);
        set(CURLOPT_WRITEDATA, this);
        set(CURLOPT_SOCKOPTFUNCTION, connectionOpened);
        set(CURLOPT_SOCKOPTDATA, this);
        set(CURLOPT_CLOSESOCKETFUNCTION, Connections::close);
        set(CURLOPT_CLOSESOCKETDATA, &connections_);
        if (request_.method != "GET") {
            set(CURLOPT_TCP_KEEPALIVE, 1L);
            set(CURLOPT_TCP_KEEPIDLE, 10L);
            set(CURLOPT_TCP_KEEPINTVL, 5L);
            // On a reused connection, curl repeats a request if the server closes it without a
            // response.
            set(CURLOPT_FRESH_CONNECT, 1L);
            set(CURLOPT_FORBID_REUSE, 1L);
            // in HTTP/2, others would share the connection and wait as long if it dies
            set(CURLOPT_HTTP_VERSION, long(CURL_HTTP_VERSION_1_1));
            setBody();
            set(CURLOPT_CUSTOMREQUEST, request_.method.constData());
        }
        for (const auto &[name, value] : request_.headers) addHeader(name + ": " + value);
        set(CURLOPT_HTTPHEADER, headers_);
    }
    ~Transfer() {
        curl_easy_cleanup(easy);
        curl_mime_free(form_);
        curl_slist_free_all(headers_);
    }
    Q_DISABLE_COPY(Transfer)

    bool isCancelled() const { return request_.stop.stop_requested(); }
    /// Time left until the receive timeout, which restarts with each byte. Connecting has its own
    /// timeout.
    milliseconds remainingTime() {
        const bool connected = info(CURLINFO_PRETRANSFER_TIME_T);
        const auto transferred =
            connected ? info(CURLINFO_SIZE_UPLOAD_T) + info(CURLINFO_SIZE_DOWNLOAD_T) : -1;
        const auto now = steady_clock::now();
        if (!connected || transferred != transferred_) {
            transferred_ = transferred;
            lastProgress_ = now;
        }
        return ceil<milliseconds>(lastProgress_ + request_.receiveTimeout - now);
    }
    /// Passes the received data on once the previous chunk has been handled, so that a fast server
    /// can't flood the event loop.
    void deliverMore() {
        if (*delivered_ && !undelivered_.isEmpty()) deliverRest();
    }
    void finish(CURLcode code) {
        if (code != CURLE_OK && !truncated_)
            return fail(HttpFailure(kindOf(code), curl_easy_strerror(code)));
        deliverRest();
        readHead();
        if (answer_.status / 100 == 2) result_.set(answer_);
        else fail(HttpFailure(answer_));
    }
    void fail(HttpFailure failure) {
        deliverRest();
        failure.arrived = request_.method != "GET" && info(CURLINFO_PRETRANSFER_TIME_T);
        result_.fail(std::make_exception_ptr(std::move(failure)));
    }

    CURL *const easy = curl_easy_init();

private:
    static int connectionOpened(void *transfer, curl_socket_t socket, curlsocktype) {
        const auto *self = static_cast<Transfer *>(transfer);
        self->connections_.add(socket, self->request_.method == "GET");
        return CURL_SOCKOPT_OK;
    }
    /// Limits the size of the decompressed body; returning less than `size` aborts the transfer.
    /// The body of an error is truncated to `largestFailure`, since it is parsed on the UI thread.
    static size_t receive(char *data, size_t, size_t size, void *transfer) {
        auto *self = static_cast<Transfer *>(transfer);
        const bool failed = self->status() / 100 != 2;
        const qsizetype most = failed ? largestFailure : self->request_.maxBodySize;
        if (qsizetype(size) > most - self->received_) {
            self->truncated_ = failed;
            return 0;
        }
        self->received_ += qsizetype(size);
        (!failed && self->request_.onData ? self->undelivered_ : self->answer_.body)
            .append(data, size);
        return size;
    }
    void deliverRest() {
        if (undelivered_.isEmpty()) return;
        const bool first = !answer_.status;
        if (first) readHead();
        *delivered_ = false;
        QMetaObject::invokeMethod(
            qApp,
            [onResponse = first ? request_.onResponse : nullptr, onData = request_.onData,
                head = answer_, piece = std::exchange(undelivered_, {}), stop = request_.stop,
                delivered = delivered_, wake = wake_] {
                if (onResponse && !stop.stop_requested()) onResponse(head);
                if (!stop.stop_requested()) onData(piece);
                *delivered = true;
                wake();
            },
            Qt::QueuedConnection);
    }
    void readHead() {
        answer_.status = status();
        answer_.headers.clear();
        for (curl_header *header = nullptr;
            (header = curl_easy_nextheader(easy, CURLH_HEADER, -1, header));)
            answer_.headers.emplaceBack(header->name, header->value);
    }
    int status() const {
        long status = 0;
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
        return int(status);
    }
    void set(CURLoption option, auto value) { curl_easy_setopt(easy, option, value); }
    curl_off_t info(CURLINFO what) const {
        curl_off_t value = 0;
        curl_easy_getinfo(easy, what, &value);
        return value;
    }
    void addHeader(const QByteArray &line) {
        headers_ = curl_slist_append(headers_, line.constData());
    }
    void setBody() {
        addHeader("Expect:");  // no "100-continue" round trip
        if (!request_.form.isEmpty()) return setForm();
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request_.json.size()));
        set(CURLOPT_POSTFIELDS, request_.json.constData());
        const bool typed = std::ranges::any_of(request_.headers, [](auto &header) {
            return !header.first.compare("Content-Type", Qt::CaseInsensitive);
        });
        if (!typed)
            addHeader(request_.json.isEmpty() ? "Content-Type:" : "Content-Type: application/json");
    }
    void setForm() {
        form_ = curl_mime_init(easy);
        for (const FormPart &part : request_.form) {
            curl_mimepart *made = curl_mime_addpart(form_);
            curl_mime_name(made, part.name.constData());
            curl_mime_data(made, part.content.constData(), part.content.size());
            if (!part.fileName.isEmpty()) curl_mime_filename(made, part.fileName.constData());
            if (!part.contentType.isEmpty()) curl_mime_type(made, part.contentType.constData());
        }
        set(CURLOPT_MIMEPOST, form_);
    }

    const HttpRequest request_;
    Promise<HttpResponse> result_;
    const std::function<void()> wake_;
    const std::stop_callback<std::function<void()>> wakeOnCancel_;
    Connections &connections_;
    HttpResponse answer_;
    curl_slist *headers_ = nullptr;
    curl_mime *form_ = nullptr;
    qsizetype received_ = 0;
    bool truncated_ = false;  // the body of an error was truncated
    QByteArray undelivered_;
    // whether the previous chunk has been handled
    const std::shared_ptr<std::atomic<bool>> delivered_ = std::make_shared<std::atomic<bool>>(true);
    curl_off_t transferred_ = -1;
    steady_clock::time_point lastProgress_;
};

/// Runs all requests on its own thread, since DNS lookups and TLS handshakes would block the UI.
class CurlThread : public CurlPlugin {
public:
    CurlThread()
        : multi_(curl_multi_init(),
              [connections = connections_](CURLM *multi) { curl_multi_cleanup(multi); }),
          thread_([this](std::stop_token end) { work(end); }) {}

    Task<HttpResponse> send(HttpRequest request) override {
        Promise<HttpResponse> result;
        const auto answer = result.wait();
        const std::lock_guard lock(mutex_);
        queue_.emplace_back(std::move(request), std::move(result));
        curl_multi_wakeup(multi_.get());
        return answer;
    }

private:
    void work(std::stop_token end) {
        const std::stop_callback wake(end, [this] { curl_multi_wakeup(multi_.get()); });
        while (!end.stop_requested()) {
            startQueued();
            int running = 0;
            curl_multi_perform(multi_.get(), &running);
            for (Transfer &transfer : transfers_) transfer.deliverMore();
            finishDone();
            curl_waitfd news{.fd = connections_->news, .events = CURL_WAIT_POLLIN, .revents = 0};
            curl_multi_poll(multi_.get(), &news, 1, int(dropTimedOut().count()), nullptr);
            connections_->limitConnected();
            connections_->closeOutdated();
        }
        while (!transfers_.empty()) drop(transfers_.begin());
    }
    void startQueued() {
        const std::lock_guard lock(mutex_);
        for (auto &[request, result] : queue_) {
            // a callback may run after this was destroyed
            transfers_.emplace_back(
                std::move(request), std::move(result),
                [multi = std::weak_ptr(multi_)] {
                    if (const auto here = multi.lock()) curl_multi_wakeup(here.get());
                },
                *connections_);
            curl_multi_add_handle(multi_.get(), transfers_.back().easy);
        }
        queue_.clear();
    }
    void finishDone() {
        int left = 0;
        while (const CURLMsg *message = curl_multi_info_read(multi_.get(), &left)) {
            const auto done = std::find_if(transfers_.begin(), transfers_.end(),
                [&](auto &each) { return each.easy == message->easy_handle; });
            done->finish(message->data.result);
            drop(done);
        }
    }
    /// Fails the requests that timed out or were cancelled. Returns the time until the next
    /// timeout.
    milliseconds dropTimedOut() {
        milliseconds next = 1min;
        for (auto each = transfers_.begin(); each != transfers_.end();) {
            const auto transfer = each++;
            const auto remaining = transfer->remainingTime();
            if (transfer->isCancelled()) {
                transfer->fail(HttpFailure(HttpFailure::Cancelled, "The request was cancelled"));
                drop(transfer);
            } else if (remaining > 0ms) {
                next = std::min(next, remaining);
            } else {
                transfer->fail(
                    HttpFailure(HttpFailure::ReceiveTimeout, "The server did not answer in time"));
                drop(transfer);
            }
        }
        return next;
    }
    void drop(std::list<Transfer>::iterator transfer) {
        curl_multi_remove_handle(multi_.get(), transfer->easy);
        transfers_.erase(transfer);
    }

    const std::shared_ptr<Connections> connections_ = std::make_shared<Connections>();
    const std::shared_ptr<CURLM> multi_;
    // only accessed by the thread
    std::list<Transfer> transfers_;
    std::mutex mutex_;
    std::vector<std::pair<HttpRequest, Promise<HttpResponse>>> queue_;
    // last: stops before the other members are destroyed
    std::jthread thread_;
};

}  // namespace

extern "C" Q_DECL_EXPORT CurlPlugin *createCurlPlugin() {
    // OpenSSL cleans up at the end of each thread that used it. The initialization gets a thread of
    // its own, so that its cleanup can't race with the end of the program.
    std::thread(curl_global_init, CURL_GLOBAL_DEFAULT).join();
    return new CurlThread;
}
