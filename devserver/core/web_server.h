#pragma once
#include "devserver/core/message.h"
#include <QTcpServer>
#include <functional>
#include <optional>

class QTcpSocket;

namespace dev {

/// HTTP/1.1 server for local clients.
class WebServer : public QTcpServer {
public:
    /// Sends the response. Without one, closes the connection.
    using Reply = std::function<void(const std::optional<Response> &)>;
    using Handler = std::function<void(const Request &, Reply)>;

    WebServer(int port, Handler handler);

private:
    void serve(QTcpSocket *socket);

    const Handler handler_;
};

}  // namespace dev
