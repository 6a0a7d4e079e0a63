#include "core/http/curl_client.h"
#include <QTcpServer>
#include <QTcpSocket>
#include <QtTest>

class PiecesTest : public QObject {
    Q_OBJECT
    static Task<> ask(QObject &, CurlClient &http, HttpRequest request, QString &end) {
        try {
            const HttpResponse answer = co_await http.send(request);
            end = QString::number(answer.status) + ":" + answer.body;
        } catch (const HttpFailure &failure) { end = "failed " + QString::number(failure.kind); }
    }
private slots:
    void streamsChunksAndCancels() {
        QTcpServer server;
        server.listen(QHostAddress::LocalHost);
        QList<qint64> gone;
        QElapsedTimer clock;
        connect(&server, &QTcpServer::newConnection, [&] {
            auto *socket = server.nextPendingConnection();
            auto *timer = new QTimer(socket);
            socket->write(
                "HTTP/1.1 200 OK\r\nContent-Type: text/event-stream\r\nConnection: close\r\n\r\n");
            connect(timer, &QTimer::timeout, [socket] { socket->write("data: x\n\n"); });
            connect(socket, &QTcpSocket::disconnected, [&, timer] {
                timer->stop();
                gone += clock.elapsed();
            });
            timer->start(50);
        });
        CurlClient http;
        std::stop_source stop;
        int heard = 0;
        QString end;
        const QByteArray address =
            "http://localhost:" + QByteArray::number(server.serverPort()) + "/";
        ask(*this, http,
            {.method = "POST",
                .path = address,
                .json = "{}",
                .stop = stop.get_token(),
                .onData =
                    [&](const QByteArray &) {
                        if (++heard == 5) {
                            clock.start();
                            stop.request_stop();
                        }
                    }},
            end)
            .detach();
        QTRY_VERIFY(!end.isEmpty());
        qInfo() << end << heard << "ended after" << clock.elapsed() << "ms";
        QTRY_COMPARE(gone.size(), 1);
        qInfo() << "the server saw it after" << gone;
        QTest::qWait(200);
        QCOMPARE(heard, 5);
    }
};
QTEST_MAIN(PiecesTest)
#include "test_pieces.moc"
