#pragma once
#include "core/task.h"
#include <stop_token>

/// A part of a multipart form.
struct FormPart {
    QByteArray name, fileName, contentType, content;
};

struct HttpResponse;

/// An HTTP request. `path` is percent-encoded and may have a query. Without a host it is relative
/// to the client's server.
struct HttpRequest {
    using Headers = QList<std::pair<QByteArray, QByteArray>>;
    QByteArray method = "GET";
    QByteArray path;
    QByteArray json = {};       // body
    QList<FormPart> form = {};  // multipart body, instead of `json`
    Headers headers = {};
    std::chrono::milliseconds receiveTimeout = std::chrono::seconds(30);
    // limit for the decompressed response, which is aborted beyond it
    qsizetype maxBodySize = 20 << 20;
    std::stop_token stop = {};  // cancels the request
    // receives the body of a 2xx response in chunks, instead of `body`
    std::function<void(const QByteArray &)> onData = nullptr;
    // called with status and headers before the first chunk
    std::function<void(const HttpResponse &)> onResponse = nullptr;
};

struct HttpResponse {
    /// The value of a header, or empty.
    QByteArray header(const char *name) const {
        for (const auto &[key, value] : headers)
            if (key.compare(name, Qt::CaseInsensitive) == 0) return value;
        return {};
    }
    int status = 0;
    HttpRequest::Headers headers = {};
    QByteArray body = {};
};

/// A request that failed, or was answered with a status other than 2xx.
struct HttpFailure : std::exception {
    enum Kind {
        ConnectionTimeout,
        ReceiveTimeout,
        BadCertificate,
        BadResponse,
        Cancelled,
        ConnectionError,
        Unknown
    };
    HttpFailure(Kind kind, std::string reason) : kind(kind), reason(std::move(reason)) {}
    explicit HttpFailure(HttpResponse answer)
        : kind(BadResponse),
          reason("HTTP " + std::to_string(answer.status)),
          answer(std::move(answer)) {}
    const char *what() const noexcept override { return reason.c_str(); }
    int status() const { return answer ? answer->status : 0; }

    Kind kind;
    std::string reason;
    std::optional<HttpResponse> answer;
    /// Whether the server may have received a request for a change.
    bool arrived = false;
};

/// Sends HTTP requests. Tests and tours have implementations without a network.
class HttpClient : public QObject {
public:
    /// Returns a 2xx response and throws an `HttpFailure` otherwise.
    virtual Task<HttpResponse> send(HttpRequest request) = 0;
    /// Loads in advance what the first request needs.
    virtual void prepare() {}
};
