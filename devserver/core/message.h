#pragma once
#include "devserver/core/json.h"
#include <chrono>
#include <string>
#include <utility>
#include <vector>

namespace dev {

/// Preserves the order of keys, since the application displays the first field error.
using Json = nlohmann::ordered_json;
using Headers = std::vector<std::pair<std::string, std::string>>;

struct Request {
    std::string method, path, query;  // percent-encoded
    Headers headers;
    std::string body;

    std::string header(std::string_view name) const;
    std::string cookie(std::string_view name) const;
    Json json() const { return Json::parse(body, nullptr, false); }
};

struct Response {
    Response(int status = 204) : status(status) {}
    Response(const Json &body) : status(200), body(body.dump()), contentType("application/json") {}
    Response(int status, std::string body, std::string contentType)
        : status(status), body(std::move(body)), contentType(std::move(contentType)) {}

    int status;
    std::string body, contentType;
    Headers headers = {};
    // no changes yet: the handler is called again until a timeout
    bool longPoll = false;

    /// A chunk of a streaming response.
    struct Piece {
        std::string text;
        std::chrono::milliseconds pause{};  // delay before it
    };
    std::vector<Piece> stream = {};  // replaces the body
    size_t length = 0;               // `Content-Length` of the stream, if it is sent
    bool dropsConnection = false;    // closes the connection within the last chunk
};

/// Thrown by handlers for an error response.
struct HttpError {
    int status;
    std::string code, detail;
    Json errors = Json::object();  // messages by field
    Response answer() const;
};

}  // namespace dev
