#include "devserver/dev_server.h"
#include "devserver/core/web_server.h"
#include "devserver/routes/routes.h"
#include <QDeadlineTimer>
#include <QTimer>

using namespace dev;
using namespace std::chrono_literals;

/// Everything that lives on the server's thread.
class DevServer::Desk {
public:
    explicit Desk(Options options)
        : backend(std::move(options)),
          door(backend.options.port,
              [this](const auto &request, auto reply) { receive(request, std::move(reply)); }) {
        backend.url = "http://127.0.0.1:" + std::to_string(door.serverPort());
    }

    Backend backend;
    std::vector<Request> received;

private:
    void receive(const Request &request, WebServer::Reply reply);
    void answer(const Request &request, const Route *route, const Fault &trouble,
        const WebServer::Reply &reply, QDeadlineTimer patience);
    Fault troubleFor(const Request &request, const Route *route);

    const Router router{allRoutes()};
    WebServer door;
};

void DevServer::Desk::receive(const Request &request, WebServer::Reply reply) {
    received.push_back(request);
    const auto *route = router.find(request);
    const auto trouble = troubleFor(request, route);
    QTimer::singleShot(trouble.delay, &door, [=, this, reply = std::move(reply)] {
        answer(request, route, trouble, reply, QDeadlineTimer(25s));
    });
}

void DevServer::Desk::answer(const Request &request, const Route *route, const Fault &trouble,
    const WebServer::Reply &reply, QDeadlineTimer patience) {
    if (trouble.drop == Fault::BeforeWork) return reply({});
    const auto answer = trouble.status ? Response(trouble.status, trouble.body, "application/json")
                                       : Router::answer(route, backend, request);
    if (answer.longPoll && !patience.hasExpired())
        return QTimer::singleShot(
            100ms, &door, [=, this] { this->answer(request, route, trouble, reply, patience); });
    backend.options.report(
        request.method + " " + request.path + " " + std::to_string(answer.status));
    if (trouble.drop == Fault::AfterWork) return reply({});
    reply(answer);
}

Fault DevServer::Desk::troubleFor(const Request &request, const Route *route) {
    if (request.path == "/troubles") return {};  // faults must remain removable
    for (auto &trouble : backend.troubles) {
        const bool fits = (trouble.method.empty() || trouble.method == request.method) &&
            (trouble.path.empty() || trouble.path == request.path ||
                (route && trouble.path == route->path));
        if (!fits || !trouble.times) continue;
        if (trouble.times > 0) --trouble.times;
        return trouble;
    }
    return {};
}

DevServer::DevServer(Options options) {
    there_.moveToThread(&thread_);
    thread_.start();
    try {
        inside([&] { desk_ = std::make_unique<Desk>(std::move(options)); });
    } catch (...) {
        thread_.quit();
        thread_.wait();
        throw;
    }
    url_ = desk_->backend.url;
}

DevServer::~DevServer() {
    inside([&] { desk_.reset(); });
    thread_.quit();
    thread_.wait();
}

/// Runs a function on the server's thread and waits for it.
void DevServer::inside(const std::function<void()> &work) const {
    std::exception_ptr failure;
    QMetaObject::invokeMethod(
        const_cast<QObject *>(&there_),
        [&] {
            try {
                work();
            } catch (...) { failure = std::current_exception(); }
        },
        Qt::BlockingQueuedConnection);
    if (failure) std::rethrow_exception(failure);
}

void DevServer::injectFault(Fault trouble) {
    inside([&] { desk_->backend.troubles.push_back(std::move(trouble)); });
}

void DevServer::clearFaults() {
    inside([&] { desk_->backend.troubles.clear(); });
}

std::vector<Request> DevServer::requests(const std::string &method, const std::string &path) const {
    std::vector<Request> found;
    inside([&] {
        for (const auto &request : desk_->received)
            if ((method.empty() || method == request.method) &&
                (path.empty() || path == request.path))
                found.push_back(request);
    });
    return found;
}

std::vector<Mail> DevServer::mails() const {
    std::vector<Mail> mails;
    inside([&] { mails = desk_->backend.mails; });
    return mails;
}

void DevServer::addAccount(const std::string &email, const std::string &password, int days) {
    inside([&] { dev::addAccount(desk_->backend, email, password, days); });
}

std::vector<Json> DevServer::rows(const std::string &sql, const Json &values) {
    std::vector<Json> rows;
    inside([&] { rows = desk_->backend.data.rows(sql, values); });
    return rows;
}

void DevServer::forward(std::chrono::seconds time) {
    inside([&] { desk_->backend.data.forward(time); });
}
