#pragma once
#include "devserver/core/database.h"
#include <functional>

namespace dev {

struct Options {
    int port = 0;                   // 0: any free one
    std::string data = ":memory:";  // an SQLite file
    std::chrono::seconds accessLifetime = std::chrono::minutes(15),
                         refreshLifetime = std::chrono::days(30);
    // of the assistant's models, after every few characters
    std::chrono::milliseconds writingPause{};
    // called in the server's thread
    std::function<void(const std::string &line)> report = [](const std::string &) {};
};

struct Mail {
    std::string to, subject, link;
};

/// Something that goes wrong on purpose.
struct Fault {
    enum Drop { No, BeforeWork, AfterWork };

    // empty: all. A path is one that is requested, or a route's, such as "/v1/words/{id}"
    std::string method = {}, path = {};
    std::chrono::milliseconds delay{};  // passes before the work
    int status = 0;                     // answered instead of working
    std::string body = {};              // goes with the status; may be nonsense
    Drop drop = No;                     // closes the connection without an answer
    int times = -1;                     // how many requests it meets; -1: all
};

/// What the handlers work with.
struct Backend {
    explicit Backend(Options options);
    void send(const Mail &mail);

    const Options options;
    Database data;
    std::string url;
    std::vector<Mail> mails;
    std::vector<Fault> troubles;
};

}  // namespace dev
