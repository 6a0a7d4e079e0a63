#pragma once
#include "devserver/dev_server.h"
#include <QTcpSocket>
#include <QUrl>
#include <map>

/// HTTP client for tests that blocks while waiting, and keeps cookies.
class Browser {
public:
    struct Page {
        int status = 0;  // 0 if the connection was closed without a response
        std::string body;
        QString date;  // the header
        dev::Json json() const { return dev::Json::parse(body, nullptr, false); }
    };

    explicit Browser(const DevServer &server) : url_(QString::fromStdString(server.url())) {}

    Page get(const std::string &path) { return send("GET", path); }
    Page post(const std::string &path, const dev::Json &body = nullptr) {
        return send("POST", path, body);
    }

    Page send(const std::string &method, const std::string &path, const dev::Json &body = nullptr) {
        const auto text = body.is_null() ? "" : body.dump();
        std::string request = method + " " + path +
            " HTTP/1.1\r\nContent-Length: " + std::to_string(text.size()) + "\r\nCookie: ";
        for (const auto &[name, value] : cookies) request += name + "=" + value + "; ";
        for (const auto &[name, value] : headers) request += "\r\n" + name + ": " + value;
        QTcpSocket socket;
        socket.connectToHost(url_.host(), quint16(url_.port()));
        socket.write(QByteArray::fromStdString(request + "\r\n\r\n" + text));
        return read(socket);
    }

    std::map<std::string, std::string> cookies, headers;

private:
    Page read(QTcpSocket &socket) {
        QByteArray answer, date;
        qsizetype body = -1, length = 0;
        while (body < 0 || answer.size() < body + length) {
            if (!socket.waitForReadyRead(-1)) return {};
            answer += socket.readAll();
            if (body >= 0 || !answer.contains("\r\n\r\n")) continue;
            body = answer.indexOf("\r\n\r\n") + 4;
            for (const auto &line : answer.left(body).split('\n')) {
                if (line.startsWith("Content-Length: "))
                    length = line.mid(16).trimmed().toLongLong();
                if (line.startsWith("Set-Cookie: ")) keep(line.mid(12));
                if (line.startsWith("Date: ")) date = line.mid(6).trimmed();
            }
        }
        return {answer.mid(9, 3).toInt(), answer.mid(body).toStdString(), date};
    }

    void keep(const QByteArray &cookie) {
        const auto equals = cookie.indexOf('='), end = cookie.indexOf(';');
        cookies[cookie.left(equals).toStdString()] =
            cookie.mid(equals + 1, end - equals - 1).toStdString();
    }

    const QUrl url_;
};
