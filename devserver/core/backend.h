#pragma once
#include "devserver/core/database.h"
#include <functional>

namespace dev {

struct Options {
    int port = 0;                       // 0: any free one
    std::string data = ":memory:";      // an SQLite file
    std::chrono::seconds accessLifetime = std::chrono::minutes(15), refreshLifetime = std::chrono::days(30);
    std::function<void(const std::string &line)> report = [](const std::string &) {};   // called in the server's thread
};

struct Mail {
    std::string to, subject, link;
};

/// What the handlers work with.
struct Backend {
    explicit Backend(Options options);
    void send(const Mail &mail);

    const Options options;
    Database data;
    std::string url;
    std::vector<Mail> mails;
};

}
