#include "devserver/dev_server.h"
#include "devserver/core/web_server.h"
#include "devserver/routes/routes.h"
#include <QDateTime>
#include <QDeadlineTimer>
#include <QLocale>
#include <QTimer>

using namespace dev;
using namespace std::chrono_literals;

/// Everything that lives on the server's thread.
class DevServer::Worker {
public:
    explicit Worker(Options options)
        : backend(std::move(options)),
          webServer(backend.options.port,
              [this](const auto &request, auto reply) { receive(request, std::move(reply)); }) {
        backend.url = "http://127.0.0.1:" + std::to_string(webServer.serverPort());
    }

    Backend backend;
    std::vector<Request> received;

private:
    void receive(const Request &request, WebServer::Reply reply);
    void answer(const Request &request, const Route *route, const Fault &fault,
        const WebServer::Reply &reply, QDeadlineTimer timeout);
    Fault faultFor(const Request &request, const Route *route);

    const Router router{allRoutes()};
    WebServer webServer;
};

/// The application sets its clock by this header.
static std::string httpDate(const std::string &time) {
    const auto read = QDateTime::fromString(QString::fromStdString(time), Qt::ISODateWithMs);
    return QLocale::c().toString(read, "ddd, dd MMM yyyy hh:mm:ss 'GMT'").toStdString();
}

void DevServer::Worker::receive(const Request &request, WebServer::Reply reply) {
    if (backend.options.remembers) received.push_back(request);
    const auto *route = router.find(request);
    const auto fault = faultFor(request, route);
    QTimer::singleShot(fault.delay, &webServer, [=, this, reply = std::move(reply)] {
        answer(request, route, fault, reply, QDeadlineTimer(25s));
    });
}

void DevServer::Worker::answer(const Request &request, const Route *route, const Fault &fault,
    const WebServer::Reply &reply, QDeadlineTimer timeout) {
    if (fault.drop == Fault::BeforeWork) return reply({});
    auto answer = fault.status ? Response(fault.status, fault.body, "application/json")
                               : Router::answer(route, backend, request);
    if (answer.longPoll && !timeout.hasExpired())
        return QTimer::singleShot(
            100ms, &webServer, [=, this] { this->answer(request, route, fault, reply, timeout); });
    backend.options.report(
        request.method + " " + request.path + " " + std::to_string(answer.status));
    if (fault.drop == Fault::AfterWork) return reply({});
    answer.headers.emplace_back("Date", httpDate(backend.data.now()));
    if (fault.retryAfter)
        answer.headers.emplace_back("Retry-After", std::to_string(fault.retryAfter));
    reply(answer);
}

Fault DevServer::Worker::faultFor(const Request &request, const Route *route) {
    if (request.path == "/faults") return {};  // faults must remain removable
    for (auto &fault : backend.faults) {
        const bool fits = (fault.method.empty() || fault.method == request.method) &&
            (fault.path.empty() || fault.path == request.path ||
                (route && fault.path == route->path));
        if (!fits || !fault.times) continue;
        if (fault.times > 0) --fault.times;
        return fault;
    }
    return {};
}

DevServer::DevServer(Options options) {
    threadContext_.moveToThread(&thread_);
    thread_.start();
    try {
        runOnThread([&] { worker_ = std::make_unique<Worker>(std::move(options)); });
    } catch (...) {
        thread_.quit();
        thread_.wait();
        throw;
    }
    url_ = worker_->backend.url;
}

DevServer::~DevServer() {
    runOnThread([&] { worker_.reset(); });
    thread_.quit();
    thread_.wait();
}

/// Runs a function on the server's thread and waits for it.
void DevServer::runOnThread(const std::function<void()> &work) const {
    std::exception_ptr failure;
    QMetaObject::invokeMethod(
        const_cast<QObject *>(&threadContext_),
        [&] {
            try {
                work();
            } catch (...) { failure = std::current_exception(); }
        },
        Qt::BlockingQueuedConnection);
    if (failure) std::rethrow_exception(failure);
}

void DevServer::injectFault(Fault fault) {
    runOnThread([&] { worker_->backend.faults.push_back(std::move(fault)); });
}

void DevServer::clearFaults() {
    runOnThread([&] { worker_->backend.faults.clear(); });
}

std::vector<Request> DevServer::requests(const std::string &method, const std::string &path) const {
    std::vector<Request> found;
    runOnThread([&] {
        for (const auto &request : worker_->received)
            if ((method.empty() || method == request.method) &&
                (path.empty() || path == request.path))
                found.push_back(request);
    });
    return found;
}

std::vector<Mail> DevServer::mails() const {
    std::vector<Mail> mails;
    runOnThread([&] { mails = worker_->backend.mails; });
    return mails;
}

void DevServer::addAccount(const std::string &email, const std::string &password, int days) {
    runOnThread([&] { dev::addAccount(worker_->backend, email, password, days); });
}

std::vector<Json> DevServer::rows(const std::string &sql, const Json &values) {
    std::vector<Json> rows;
    runOnThread([&] {
        try {
            rows = worker_->backend.data.rows(sql, values);
        } catch (const HttpError &refusal) {
            qFatal("%s: %s", refusal.detail.c_str(), sql.c_str());
        }
    });
    return rows;
}

void DevServer::forward(std::chrono::seconds time) {
    runOnThread([&] { worker_->backend.data.forward(time); });
}
