#include "devserver/core/web_server.h"
#include <QPointer>
#include <QTcpSocket>
#include <QTimer>
#include <stdexcept>

namespace dev {

constexpr qsizetype largestHead = 64 * 1024, largestBody = 32 * 1024 * 1024;

/// Removes a complete request from the buffer, or returns nothing if it is incomplete.
static std::optional<Request> takeRequest(QByteArray &buffer, QTcpSocket &socket) {
    const auto end = buffer.indexOf("\r\n\r\n");
    if (end < 0 && buffer.size() <= largestHead) return {};

    const auto lines = buffer.left(std::max<qsizetype>(end, 0)).split('\n');
    const auto words = lines[0].trimmed().split(' ');
    if (words.size() != 3) throw HttpError{400, "BAD_REQUEST", "This is not an HTTP request."};

    const auto target = words[1].toStdString();
    const auto question = std::min(target.find('?'), target.size());
    Request request{.method = words[0].toStdString(), .path = target.substr(0, question)};
    if (question < target.size()) request.query = target.substr(question + 1);
    for (const auto &line : lines.mid(1)) {
        const auto colon = line.indexOf(':');
        request.headers.emplace_back(
            line.left(colon).trimmed().toStdString(), line.mid(colon + 1).trimmed().toStdString());
    }

    if (!request.header("transfer-encoding").empty())
        throw HttpError{411, "LENGTH_REQUIRED", "The body needs a Content-Length."};
    const auto length = QByteArray::fromStdString(request.header("content-length")).toLongLong();
    if (length < 0 || length > largestBody)
        throw HttpError{413, "TOO_LARGE", "The body is too large."};
    const auto body = end + 4;
    if (buffer.size() < body + length) {
        if (buffer.size() == body && !request.header("expect").empty())
            socket.write("HTTP/1.1 100 Continue\r\n\r\n");
        return {};
    }
    request.body = buffer.mid(body, length).toStdString();
    buffer.remove(0, body + length);
    return request;
}

static QByteArray written(const Response &answer) {
    auto text = "HTTP/1.1 " + std::to_string(answer.status) + " \r\n";
    for (const auto &[name, value] : answer.headers) text += name + ": " + value + "\r\n";
    if (!answer.contentType.empty()) text += "Content-Type: " + answer.contentType + "\r\n";
    if (!answer.stream.empty() && !answer.length)
        return QByteArray::fromStdString(text + "Transfer-Encoding: chunked\r\n\r\n");
    if (answer.status != 204)
        text += "Content-Length: " +
            std::to_string(answer.length ? answer.length : answer.body.size()) + "\r\n";
    return QByteArray::fromStdString(text + "\r\n" + answer.body);
}

/// Sends the chunks until the client disconnects.
static void write(QTcpSocket *socket, std::shared_ptr<const Response> answer, size_t next,
    std::function<void()> done) {
    if (next == answer->stream.size()) {
        if (answer->dropsConnection) return socket->disconnectFromHost();
        if (!answer->length) socket->write("0\r\n\r\n");
        return done();
    }
    QTimer::singleShot(answer->stream[next].pause, socket, [=] {
        auto piece = QByteArray::fromStdString(answer->stream[next].text);
        if (answer->dropsConnection && next + 1 == answer->stream.size())
            piece.chop(piece.size() / 2);
        socket->write(answer->length
                ? piece
                : QByteArray::number(piece.size(), 16) + "\r\n" + piece + "\r\n");
        write(socket, answer, next + 1, done);
    });
}

WebServer::WebServer(int port, Handler handler) : handler_(std::move(handler)) {
    if (!listen(QHostAddress::LocalHost, quint16(port)))
        throw std::runtime_error(
            "Port " + std::to_string(port) + ": " + errorString().toStdString());
    connect(this, &QTcpServer::newConnection, this, [this] {
        while (auto *socket = nextPendingConnection()) serve(socket);
    });
}

void WebServer::serve(QTcpSocket *socket) {
    struct Connection {
        QByteArray buffer;
        bool answering = false;
    };
    const auto connection = std::make_shared<Connection>();
    const auto next = [this, socket, connection] {
        connection->buffer += socket->readAll();
        if (connection->answering) return;
        try {
            const auto request = takeRequest(connection->buffer, *socket);
            if (!request) return;
            connection->answering = true;
            handler_(*request,
                [guard = QPointer(socket), connection](const std::optional<Response> &answer) {
                    if (!guard) return;
                    if (!answer) return guard->abort();
                    guard->write(written(*answer));
                    const auto done = [guard, connection] {
                        connection->answering = false;
                        if (!connection->buffer.isEmpty()) emit guard->readyRead();
                    };
                    if (answer->stream.empty()) done();
                    else write(guard, std::make_shared<const Response>(*answer), 0, done);
                });
        } catch (const HttpError &refusal) {
            socket->write(written(refusal.answer()));
            socket->disconnectFromHost();
        }
    };
    connect(socket, &QTcpSocket::readyRead, this, next);
    connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
}

}  // namespace dev
