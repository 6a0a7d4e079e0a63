#pragma once
#include "devserver/core/database.h"
#include <functional>

namespace dev {

struct Options {
    int port = 0;                   // 0 selects a free port
    std::string data = ":memory:";  // path of the SQLite file
    std::chrono::seconds accessLifetime = std::chrono::minutes(15),
                         refreshLifetime = std::chrono::days(30);
    // delay between the chunks of streaming replies
    std::chrono::milliseconds writingPause{};
    bool remembers = true;  // requests and mails with their secrets, for tests
    // what the models read in pictures of games, which they refuse otherwise, since they can't see
    std::string gameText = {};
    // called on the server's thread
    std::function<void(const std::string &line)> report = [](const std::string &) {};
};

struct Mail {
    std::string to, subject, link;
};

/// An injected fault.
struct Fault {
    enum Drop { No, BeforeWork, AfterWork };

    // Empty matches all. `path` is that of a request or route, such as "/v1/words/{id}"
    std::string method = {}, path = {};
    std::chrono::milliseconds delay{};  // before the request is processed
    int status = 0;                     // returned without processing the request
    std::string body = {};              // response body, which may be invalid
    int retryAfter = 0;                 // seconds that the response asks to wait
    Drop drop = No;                     // closes the connection without a response
    int times = -1;                     // number of affected requests, or -1 for all
};

/// What a copy of a word takes over.
extern const std::string copiedFields;

/// Shared state of the handlers.
struct Backend {
    explicit Backend(Options options);
    void send(const Mail &mail);

    const Options options;
    Database data;
    std::string url;
    std::vector<Mail> mails;
    std::vector<Fault> faults;
};

}  // namespace dev
