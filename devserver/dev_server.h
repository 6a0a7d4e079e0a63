#pragma once
#include "devserver/core/backend.h"
#include <QThread>

/// The development server. Runs on its own thread, so that tests can call it from the same process,
/// even blocking.
class DevServer {
public:
    explicit DevServer(dev::Options options = {});
    ~DevServer();

    std::string url() const { return url_; }

    /// The first matching fault applies.
    void injectFault(dev::Fault fault);
    void clearFaults();

    /// All requests so far, optionally filtered, if the options let it remember them.
    std::vector<dev::Request> requests(
        const std::string &method = {}, const std::string &path = {}) const;
    std::vector<dev::Mail> mails() const;

    /// Adds a verified account with two weeks of study by default. Accounts that sign up start
    /// empty.
    void addAccount(const std::string &email, const std::string &password, int days = 14);
    /// Executes SQL: `rows("select * from accounts where email = :email", {{"email", "a@b.c"}})`.
    std::vector<dev::Json> rows(
        const std::string &sql, const dev::Json &values = dev::Json::object());
    /// Advances the server's clock: sessions and links expire, and words become due.
    void forward(std::chrono::seconds time);

private:
    class Worker;
    void runOnThread(const std::function<void()> &work) const;

    QThread thread_;
    QObject threadContext_;
    std::unique_ptr<Worker> worker_;
    std::string url_;
};
