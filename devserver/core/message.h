#pragma once
#include <nlohmann/json.hpp>
#include <chrono>
#include <string>
#include <utility>
#include <vector>

namespace dev {

/// Keeps the order of its keys: the application shows the first field error of an answer.
using Json = nlohmann::ordered_json;
using Headers = std::vector<std::pair<std::string, std::string>>;

struct Request {
    std::string method, path, query;  // path and query as they were sent, percent-encoded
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
    // nothing has happened yet: the handler is asked again for a while before this is sent
    bool longPoll = false;

    /// A part of a body that is sent bit by bit.
    struct Piece {
        std::string text;
        std::chrono::milliseconds pause{};  // comes before it
    };
    std::vector<Piece> stream = {};  // takes the place of the body
    size_t length = 0;               // of the stream, where the server says it beforehand
    bool dropsConnection = false;    // loses the connection within the last piece
};

/// Thrown by a handler that answers with a failure.
struct HttpError {
    int status;
    std::string code, detail;
    Json errors = Json::object();  // field name to message
    Response answer() const;
};

}  // namespace dev
