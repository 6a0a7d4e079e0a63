#pragma once
#include "devserver/core/message.h"
#include <QTcpServer>
#include <functional>
#include <optional>

class QTcpSocket;

namespace dev {

/// Speaks HTTP/1.1 with programs of this machine. What is answered, and when, is decided by the
/// handler.
class WebServer : public QTcpServer {
public:
    /// Sends the answer; without one the connection is dropped.
    using Reply = std::function<void(const std::optional<Response> &)>;
    using Handler = std::function<void(const Request &, Reply)>;

    WebServer(int port, Handler handler);

private:
    void serve(QTcpSocket *socket);

    const Handler handler_;
};

}  // namespace dev
