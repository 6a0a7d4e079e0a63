#include "core/http/curl_client.h"
#include "result_of.h"
#include <QProcess>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTemporaryDir>
#include <QtTest>
#include <sched.h>
#include <sys/socket.h>

using namespace std::chrono_literals;

/// Sends the same response to each request, in chunks, and closes the connection.
class Parrot : public QTcpServer {
public:
    explicit Parrot(QByteArrayList pieces, std::chrono::milliseconds pause = 0ms) {
        listen(QHostAddress::LocalHost);
        connect(this, &QTcpServer::newConnection, this, [=, this] {
            QTcpSocket *socket = nextPendingConnection();
            ++connections;
            connect(socket, &QTcpSocket::readyRead, this, [=, this] {
                received += socket->readAll().toLower();
                if (!isWhole()) return;
                for (int i = 0; i < pieces.size(); ++i)
                    QTimer::singleShot(pause * i, socket, [=] { socket->write(pieces[i]); });
                QTimer::singleShot(
                    pause * pieces.size(), socket, [=] { socket->disconnectFromHost(); });
            });
        });
    }
    QByteArray url() const { return "http://localhost:" + QByteArray::number(serverPort()) + "/"; }

    int connections = 0;
    QByteArray received;  // in lower case

private:
    bool isWhole() const {
        const auto body = received.indexOf("\r\n\r\n") + 4,
                   length = received.indexOf("content-length: ");
        return body > 3 &&
            (length < 0 ||
                received.size() - body >= received.mid(length + 16).split('\r')[0].toInt());
    }
};

class TestCurlClient : public QObject {
    Q_OBJECT
    CurlClient client_;

    /// The response body, or the status or kind of a failure.
    QString outcomeOf(HttpRequest request) { return outcomeOf(client_.send(request)); }
    static QString outcomeOf(const Task<HttpResponse> &answer) {
        try {
            return resultOf(answer).body;
        } catch (const HttpFailure &failure) {
            static const char *const kinds[] = {"connection timeout", "receive timeout",
                "bad certificate", "", "cancelled", "connection error", "unknown"};
            return failure.answer ? QString::number(failure.status()) : kinds[failure.kind];
        }
    }

private slots:
    void endsReadsOfFormerNetwork();  // first, since threads stay in the network they began in
    void distinguishesFailures_data();
    void distinguishesFailures();
    void asksNoProxyForThisComputer();
    void timesOutOnlyWhenIdle();
    void replacesDeadConnections();
    void waitsForSlowNetworks();
    void rejectsTooLargeResponses();
    void limitsDecompressedSize_data();
    void limitsDecompressedSize();
    void doesNotFloodEventLoop();
    void sendsRequestAsGiven();
    void rejectsUntrustedCertificates();
    void logsNoSecrets();
};

void TestCurlClient::distinguishesFailures_data() {
    QTest::addColumn<QByteArray>("answer");
    QTest::addColumn<QString>("outcome");
    QTest::newRow("hints before the answer")
        << QByteArray(
               "HTTP/1.1 103 Early Hints\r\nLink: </a>\r\n\r\nHTTP/1.1 200 OK\r\nContent-Length: "
               "2\r\n\r\nok")
        << "ok";
    QTest::newRow("sent elsewhere")
        << QByteArray("HTTP/1.1 302 Found\r\nLocation: /elsewhere\r\nContent-Length: 0\r\n\r\n")
        << "302";
    QTest::newRow("cut off") << QByteArray("HTTP/1.1 200 OK\r\nContent-Length: 20\r\n\r\nok")
                             << "connection error";
    QTest::newRow("no answer") << QByteArray() << "connection error";
    QTest::newRow("another protocol") << QByteArray("220 mail.example ESMTP\r\n") << "unknown";
}

void TestCurlClient::distinguishesFailures() {
    QFETCH(QByteArray, answer);
    Parrot server({answer});
    QTEST(outcomeOf({.path = server.url()}), "outcome");
    QCOMPARE(server.connections, 1);
    server.close();
    QCOMPARE(outcomeOf({.path = server.url()}), "connection error");
}

void TestCurlClient::asksNoProxyForThisComputer() {
    qputenv("http_proxy", "http://localhost:1");
    const Parrot parrot({"HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok"});
    const QString outcome = outcomeOf({.path = parrot.url()});
    qunsetenv("http_proxy");
    QCOMPARE(outcome, "ok");
}

void TestCurlClient::timesOutOnlyWhenIdle() {
    const Parrot steady(
        {"HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\n", "a", "b", "c", "d"}, 500ms);
    QCOMPARE(outcomeOf({.path = steady.url(), .receiveTimeout = 1500ms}), "abcd");
    const Parrot silent({"HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\na", "bcd"}, 10s);
    QCOMPARE(outcomeOf({.path = silent.url(), .receiveTimeout = 400ms}), "receive timeout");
}

/// After the first response, the connection stays open but nothing arrives any more, as when the
/// network has changed.
void TestCurlClient::replacesDeadConnections() {
    QTcpServer server;
    server.listen(QHostAddress::LocalHost);
    int connections = 0;
    connect(&server, &QTcpServer::newConnection, &server, [&] {
        QTcpSocket *socket = server.nextPendingConnection();
        ++connections;
        connect(socket, &QTcpSocket::readyRead, socket, [socket] {
            if (!socket->readAll().endsWith("\r\n\r\n")) return;
            socket->write("HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok");
            socket->setReadBufferSize(1);
            disconnect(socket, &QTcpSocket::readyRead, nullptr, nullptr);
        });
    });
    const QByteArray url = "http://localhost:" + QByteArray::number(server.serverPort());
    QCOMPARE(outcomeOf({.path = url}), "ok");
    const QByteArray large(900'000, 'x');  // more than the server's side buffers
    QCOMPARE(
        outcomeOf({.path = url, .headers = {{"X-Large", large}}, .receiveTimeout = 20s}), "ok");
    QCOMPARE(connections, 2);
}

/// As on a train, where each round trip takes several seconds, and encryption needs some of them.
void TestCurlClient::waitsForSlowNetworks() {
    QTcpServer encrypted;
    encrypted.listen(QHostAddress::LocalHost);
    connect(&encrypted, &QTcpServer::newConnection, &encrypted, [&] {
        QTcpSocket *socket = encrypted.nextPendingConnection();
        QTimer::singleShot(9s, socket, [=] { socket->abort(); });
    });
    const auto refused =
        client_.send({.path = "https://127.0.0.1:" + QByteArray::number(encrypted.serverPort())});

    Parrot distant({"HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok"});
    ::listen(int(distant.socketDescriptor()), 0);
    distant.pauseAccepting();
    QTcpSocket first;  // until it is accepted, the system ignores all others
    first.connectToHost(QHostAddress::LocalHost, distant.serverPort());
    QVERIFY(first.waitForConnected());
    QTimer::singleShot(4s, &distant, [&] { distant.resumeAccepting(); });
    QCOMPARE(outcomeOf({.path = distant.url()}), "ok");
    QCOMPARE(outcomeOf(refused), "connection error");
}

/// The server has received the request before the network changes.
void TestCurlClient::endsReadsOfFormerNetwork() {
    const auto ip = [](const char *arguments) {
        return QProcess::execute("ip", QString(arguments).split(' ')) == 0;
    };
    if (unshare(CLONE_NEWNET) || !ip("link set lo up"))
        QSKIP("Only root can have a network of its own");
    for (const char *address : {"1", "2", "3"})
        QVERIFY(ip(qPrintable(QString("address add 10.1.0.%1/32 dev lo").arg(address))));
    const auto route = [&](const char *from) {
        return ip(qPrintable(
            QString("route replace table local local 10.1.0.1 dev lo src 10.1.0.%1").arg(from)));
    };
    QVERIFY(route("2"));
    QTcpServer server;
    QVERIFY(server.listen(QHostAddress("10.1.0.1")));
    connect(&server, &QTcpServer::newConnection, &server, [&] {
        QTcpSocket *socket = server.nextPendingConnection();
        connect(socket, &QTcpSocket::readyRead, socket, [&, socket] {
            if (socket->peerAddress() == QHostAddress("10.1.0.2")) QVERIFY(route("3"));
            else socket->write("HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok");
        });
    });
    const QByteArray url = "http://10.1.0.1:" + QByteArray::number(server.serverPort());
    const HttpRequest request{.path = url, .receiveTimeout = 5s};
    QCOMPARE(outcomeOf(request), "connection error");  // after which reads are repeated
    QCOMPARE(outcomeOf(request), "ok");
}

void TestCurlClient::rejectsTooLargeResponses() {
    const Parrot endless({"HTTP/1.1 200 OK\r\n\r\nabcde", "f"}, 20s);
    QElapsedTimer time;
    time.start();
    QCOMPARE(outcomeOf({.path = endless.url(), .maxBodySize = 4}), "unknown");
    QVERIFY(time.elapsed() < 20'000);  // without downloading the rest
    const Parrot fitting({"HTTP/1.1 200 OK\r\n\r\nabcd"});
    QCOMPARE(outcomeOf({.path = fitting.url(), .maxBodySize = 4}), "abcd");

    const Parrot failing(
        {"HTTP/1.1 500 No\r\nSet-Cookie: a=1\r\n\r\n" + QByteArray(1'000'000, 'x')});
    try {
        resultOf(client_.send({.path = failing.url()}));
        QFAIL("This is no answer");
    } catch (const HttpFailure &failure) {
        QCOMPARE(failure.status(), 500);
        QCOMPARE(failure.answer->headers.size(), 1);
        QVERIFY(failure.answer->body.size() < 100'000);
    }
}

void TestCurlClient::limitsDecompressedSize_data() {
    QTest::addColumn<bool>("heard");
    QTest::newRow("kept") << false;
    QTest::newRow("heard") << true;
}

/// A few bytes that decompress to a megabyte.
void TestCurlClient::limitsDecompressedSize() {
    QFETCH(bool, heard);
    // skips Qt's length prefix
    const QByteArray packed = qCompress(QByteArray(1'000'000, 'x')).sliced(4);
    const Parrot server({"HTTP/1.1 200 OK\r\nContent-Encoding: deflate\r\n\r\n" + packed});
    qsizetype size = 0;
    HttpRequest request{.path = server.url(), .maxBodySize = 1'000'000};
    if (heard) request.onData = [&](const QByteArray &piece) { size += piece.size(); };
    QCOMPARE(outcomeOf(request).size() + size, 1'000'000);
    size = 0;
    request.maxBodySize = 999'999;
    QCOMPARE(outcomeOf(request), "unknown");
    QVERIFY(size < 1'000'000);
}

/// Even if the server sends many chunks quickly.
void TestCurlClient::doesNotFloodEventLoop() {
    const Parrot server({"HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n" +
        QByteArray("1\r\nx\r\n").repeated(500'000) + "0\r\n\r\n"});
    int round = 0, heard = 0;
    qsizetype size = 0;
    QSet<int> rounds;
    QTimer others;
    connect(&others, &QTimer::timeout, this, [&] { ++round; });
    others.start(0ms);
    QCOMPARE(outcomeOf({.path = server.url(),
                 .onData =
                     [&](const QByteArray &piece) {
                         rounds += round;
                         ++heard;
                         size += piece.size();
                     }}),
        "");
    QCOMPARE(size, 500'000);
    QVERIFY2(heard <= 2 * rounds.size(),
        qPrintable(QString("%1 pieces in %2 rounds").arg(heard).arg(rounds.size())));
}

void TestCurlClient::sendsRequestAsGiven() {
    const auto sent = [this](HttpRequest request) {
        const Parrot server({"HTTP/1.1 204 No Content\r\n\r\n"});
        request.path = server.url();
        outcomeOf(request);
        return server.received;
    };
    const QByteArray json = sent({.method = "PATCH", .json = "{}"});
    QVERIFY(json.startsWith("patch / http/1.1\r\n") && json.endsWith("\r\n\r\n{}"));
    QCOMPARE(json.count("content-type: application/json\r\n"), 1);
    const QByteArray typed =
        sent({.method = "POST", .json = "{}", .headers = {{"content-type", "text/x"}}});
    QCOMPARE(typed.count("content-type:"), 1);
    QVERIFY(typed.contains("content-type: text/x\r\n"));
    const QByteArray empty = sent({.method = "POST"});
    QVERIFY(empty.contains("content-length: 0\r\n") && !empty.contains("content-type"));
    const QByteArray form =
        sent({.method = "POST", .form = {{"file", "a.png", "image/png", QByteArray("\0png", 4)}}});
    QVERIFY(form.contains("content-type: multipart/form-data; boundary="));
    QVERIFY(form.contains("name=\"file\"; filename=\"a.png\"\r\ncontent-type: image/png\r\n\r\n" +
        QByteArray("\0png", 4)));
    QCOMPARE(sent({.headers = {{"X-Key", "1\r\nCookie: stolen"}}}), "");
}

void TestCurlClient::rejectsUntrustedCertificates() {
    QTemporaryDir folder;
    const QString key = folder.filePath("key"), certificate = folder.filePath("certificate");
    QProcess maker;
    maker.start("openssl",
        {"req", "-x509", "-newkey", "rsa:2048", "-nodes", "-subj", "/CN=localhost", "-keyout", key,
            "-out", certificate});
    QVERIFY(maker.waitForFinished(-1) && maker.exitCode() == 0);
    QProcess server;
    server.start("openssl",
        {"s_server", "-accept", "127.0.0.1:0", "-key", key, "-cert", certificate, "-www"});
    QTRY_VERIFY(server.peek(1000).contains("ACCEPT"));
    const QByteArray said = server.readAll();
    const QByteArray port = said.mid(said.indexOf("ACCEPT")).split('\n')[0].split(':').last();
    QCOMPARE(outcomeOf({.path = "https://localhost:" + port + "/"}), "bad certificate");
    server.kill();
    server.waitForFinished(-1);
}

void TestCurlClient::logsNoSecrets() {
    QLoggingCategory::setFilterRules("quelta.*=true");
    const auto silent = qScopeGuard([] { QLoggingCategory::setFilterRules(""); });
    Parrot server({"HTTP/1.1 409 Conflict\r\nContent-Length: 6\r\n\r\nsecret"});
    QTest::ignoreMessage(QtDebugMsg,
        QRegularExpression("^DELETE /v1/push-tokens/\\*/part: HTTP 409 after \\d+ ms$"));
    outcomeOf({.method = "DELETE",
        .path = server.url() + "v1/push-tokens/s3cret/part?token=secret",
        .json = "secret",
        .headers = {{"Cookie", "secret"}}});
}

QTEST_GUILESS_MAIN(TestCurlClient)
#include "test_curl_client.moc"
