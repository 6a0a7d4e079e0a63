/*
 * Tests the sign-in through a browser, from the opened address to the token, with a socket in
 * place of the browser and a fake web server. A row lists the requests that reach the local
 * redirect address, in order. The token is handed out only if the code and the proof fit the
 * address opened before. Finally the local port must be closed.
 */
#include "core/http/fake_http.h"
#include "data/auth/google_auth.h"
#include "result_of.h"
#include <QCryptographicHash>
#include <QTcpSocket>
#include <QUrlQuery>
#include <QtTest>

/// Emulates Google's pages and a browser that follows their redirects.
class TestGoogleAuth : public QObject {
    Q_OBJECT
private slots:
    void signsInWithBrowser_data();
    void signsInWithBrowser();
};

/// The response to the redirect.
static QByteArray visit(const QUrl &address) {
    QTcpSocket browser;
    browser.connectToHost("127.0.0.1", quint16(address.port()));
    browser.write("GET /?" + address.query(QUrl::FullyEncoded).toUtf8() + " HTTP/1.1\r\n\r\n");
    // Processes events instead of blocking, so that the listener in this process can answer. The
    // loop ends once the other side closes the connection.
    while (browser.state() != QAbstractSocket::UnconnectedState &&
        browser.state() != QAbstractSocket::ClosingState)
        QCoreApplication::processEvents(QEventLoop::AllEvents, 10);
    // Twelve characters reach just to the end of the status code, as in "HTTP/1.1 200".
    return browser.readAll().left(12);
}

void TestGoogleAuth::signsInWithBrowser_data() {
    // consecutive requests of the browser; "{state}" is replaced by the given one
    QTest::addColumn<QStringList>("answers");
    QTest::addColumn<QString>("token");
    QTest::addColumn<QString>("failure");
    QTest::newRow("agreed") << QStringList{"code=4%2Fabc&state={state}"} << "vouched" << "";
    // Requests with a wrong or missing state get status 400 and must not end the sign-in.
    QTest::newRow("somebody else speaks first")
        << QStringList{"code=stolen&state=guessed", "code=stolen", "code=4%2Fabc&state={state}"}
        << "vouched" << "";
    // A refusal by the user gives no token but is not an error, unlike the next row.
    QTest::newRow("refused") << QStringList{"error=access_denied&state={state}"} << QString() << "";
    QTest::newRow("failed") << QStringList{"error=server_error&state={state}"} << QString()
                            << "Google refuses: server_error";
    QTest::newRow("nobody comes back") << QStringList{} << QString() << "";
}

void TestGoogleAuth::signsInWithBrowser() {
    QFETCH(QStringList, answers);
    QUrlQuery asked;
    FakeHttp web;
    web.answer = [&](const HttpRequest &request) {
        const QUrlQuery form(QString::fromUtf8(request.json));
        const QByteArray proof = QCryptographicHash::hash(
            form.queryItemValue("code_verifier").toUtf8(), QCryptographicHash::Sha256);
        // The hash of the verifier, as base64url without padding, must equal the challenge in the
        // opened address.
        const bool good = form.queryItemValue("code", QUrl::FullyDecoded) == "4/abc" &&
            asked.queryItemValue("code_challenge").toUtf8() ==
                proof.toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals);
        return HttpResponse{200, {}, good ? R"({"id_token": "vouched"})" : "{}"};
    };
    QUrl back;
    // Without answers the timeout is 50 ms, so that row ends quickly.
    GoogleAuth google(web,
        {.client = "quelta",
            .openBrowser =
                [&](const QUrl &address) {
                    asked = QUrlQuery(address);
                    back = asked.queryItemValue("redirect_uri", QUrl::FullyDecoded);
                    return true;
                },
            .timeout = std::chrono::milliseconds(answers.isEmpty() ? 50 : 20000)});
    // Opens the browser before it returns, so the redirect address is known in the next line.
    const Task<std::optional<QString>> asking = google.signIn();
    QCOMPARE(back.host(), "127.0.0.1");
    for (const QString &answer : answers) {
        back.setQuery(
            QString(answer).replace("{state}", asked.queryItemValue("state")), QUrl::StrictMode);
        QCOMPARE(visit(back), answer.contains("{state}") ? "HTTP/1.1 200" : "HTTP/1.1 400");
    }
    QString failure;
    try {
        QTEST(resultOf(asking).value_or(QString()), "token");
    } catch (const std::exception &thrown) { failure = thrown.what(); }
    QTEST(failure, "failure");
    // The listener must not outlive the sign-in, however it ended.
    QTcpSocket late;
    late.connectToHost("127.0.0.1", quint16(back.port()));
    QVERIFY(!late.waitForConnected(1000));
}

QTEST_GUILESS_MAIN(TestGoogleAuth)
#include "test_google_auth.moc"
