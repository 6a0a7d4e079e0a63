#pragma once
#include "core/task.h"
#include <stop_token>

/// One named part of a multipart form.
struct FormPart {
    QByteArray name, fileName, contentType, content;
};

struct HttpResponse;

/// A request to a server. The path is encoded and may carry a query; without a host it belongs to
/// the client's server.
struct HttpRequest {
    using Headers = QList<std::pair<QByteArray, QByteArray>>;
    QByteArray method = "GET";
    QByteArray path;
    QByteArray json = {};       // the body, or
    QList<FormPart> form = {};  // a form
    Headers headers = {};
    std::chrono::milliseconds receiveTimeout = std::chrono::seconds(30);
    qsizetype largestBody = 20 << 20;  // of the answer; a larger one is given up on the way
    std::stop_token stop = {};         // gives the request up
    // takes the body piece by piece, until the request is given up
    std::function<void(const QByteArray &)> hear = nullptr;
    // hears of status and headers before the first piece
    std::function<void(const HttpResponse &)> begin = nullptr;
};

struct HttpResponse {
    int status = 0;
    HttpRequest::Headers headers = {};
    QByteArray body = {};
};

/// A request that was not answered with a status of 2xx.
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
};

/// Carries requests to a server, or to whatever stands in for it.
class HttpClient : public QObject {
public:
    /// Gives a 2xx answer; everything else is thrown as an HttpFailure.
    virtual Task<HttpResponse> send(HttpRequest request) = 0;
    /// A request follows soon.
    virtual void prepare() {}
};
