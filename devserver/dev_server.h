#pragma once
#include "devserver/core/backend.h"
#include <QThread>

/// A small real server for development. It runs in a thread of its own: a test may talk to it from
/// the same process, and even block.
class DevServer {
public:
    explicit DevServer(dev::Options options = {});
    ~DevServer();

    std::string url() const { return url_; }

    /// The first trouble that fits a request befalls it.
    void injectFault(dev::Fault trouble);
    void clearFaults();

    /// The requests received so far, or those of one method and path.
    std::vector<dev::Request> requests(
        const std::string &method = {}, const std::string &path = {}) const;
    std::vector<dev::Mail> mails() const;

    /// Adds an account that can sign in at once and has studied for two weeks, or as long as you
    /// like. One that signs up itself begins with nothing.
    void addAccount(const std::string &email, const std::string &password, int days = 14);
    /// Reads or changes what the server holds: `rows("select * from accounts where email = :email",
    /// {{"email", "a@b.c"}})`.
    std::vector<dev::Json> rows(
        const std::string &sql, const dev::Json &values = dev::Json::object());
    /// Moves the server's clock on: sessions and links expire, words fall due, study days end.
    void forward(std::chrono::seconds time);

private:
    class Desk;
    void inside(const std::function<void()> &work) const;

    QThread thread_;
    QObject there_;
    std::unique_ptr<Desk> desk_;
    std::string url_;
};
