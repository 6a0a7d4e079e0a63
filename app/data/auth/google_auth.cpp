#include "google_auth.h"
#include "core/waiting.h"
#include <QCryptographicHash>
#include <QRandomGenerator>
#include <QTcpServer>
#include <QTcpSocket>
#include <QUrl>
#include <QUrlQuery>

static QByteArray url64(const QByteArray &bytes) {
    return bytes.toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals);
}

static QByteArray secret() {
    std::array<quint32, 8> numbers;
    QRandomGenerator::system()->fillRange(numbers.data(), numbers.size());
    return url64({reinterpret_cast<const char *>(numbers.data()), sizeof numbers});
}

static QByteArray query(const std::initializer_list<std::pair<const char *, QByteArray>> &values) {
    QByteArrayList all;
    for (const auto &[name, value] : values)
        all += name + QByteArray("=") + value.toPercentEncoding();
    return all.join('&');
}

Task<std::optional<QString>> GoogleAuth::signIn(Run) {
    const auto server = std::make_shared<QTcpServer>();
    if (!server->listen(QHostAddress::LocalHost))
        throw std::runtime_error(server->errorString().toStdString());
    const QByteArray redirectUri = "http://127.0.0.1:" + QByteArray::number(server->serverPort()),
                     state = secret(), codeVerifier = secret();
    const QByteArray parameters =
        query({{"client_id", pages_.client}, {"redirect_uri", redirectUri},
            {"response_type", "code"}, {"scope", "openid email"}, {"state", state},
            {"code_challenge",
                url64(QCryptographicHash::hash(codeVerifier, QCryptographicHash::Sha256))},
            {"code_challenge_method", "S256"}});
    const auto answer = codeFrom(server, QString::fromLatin1(state));
    if (!pages_.openBrowser(QUrl::fromEncoded(pages_.consent + "?" + parameters)))
        throw std::runtime_error("No browser could be opened");
    const std::optional<QString> code = co_await answer;
    server->close();
    if (!code) co_return std::nullopt;
    co_return co_await tokenFor(*code, redirectUri, codeVerifier);
}

static void answerBrowser(QTcpSocket &browser, const char *status, const char *text) {
    browser.write(QByteArray("HTTP/1.1 ") + status +
        "\r\nContent-Type: text/html; charset=utf-8\r\nConnection: close\r\n\r\n<!doctype "
        "html><title>Quelta</title><p>" +
        text);
    browser.disconnectFromHost();
}

Task<std::optional<QString>> GoogleAuth::codeFrom(
    std::shared_ptr<QTcpServer> server, QString state) {
    const auto answer = std::make_shared<Promise<std::optional<QString>>>();
    const auto read = [state, answer](QTcpSocket *browser) {
        if (!browser->canReadLine()) return;
        const QUrlQuery said(QUrl::fromEncoded(browser->readLine().split(' ').value(1)).query());
        if (said.queryItemValue("state") != state)
            return answerBrowser(*browser, "400 Bad Request", "?");
        const QString code = said.queryItemValue("code", QUrl::FullyDecoded);
        answerBrowser(*browser, "200 OK", "Quelta로 돌아가세요.<p>You can go back to Quelta.");
        if (!code.isEmpty() || said.queryItemValue("error") == "access_denied")
            answer->set(code.isEmpty() ? std::nullopt : std::optional(code));
        else
            answer->fail(std::make_exception_ptr(std::runtime_error(
                "Google refuses: " + said.queryItemValue("error").toStdString())));
    };
    connect(server.get(), &QTcpServer::newConnection, server.get(), [server = server.get(), read] {
        while (QTcpSocket *browser = server->nextPendingConnection())
            connect(browser, &QTcpSocket::readyRead, browser, [=] { read(browser); });
    });
    const auto code = answer->wait();
    const bool answered = co_await waitWithTimeout(*this, pages_.timeout, code);
    if (!answered) co_return std::nullopt;
    co_return co_await code;
}

Task<QString> GoogleAuth::tokenFor(QString code, QByteArray redirectUri, QByteArray codeVerifier) {
    const QByteArray parameters = query(
        {{"client_id", pages_.client}, {"code", code.toUtf8()}, {"code_verifier", codeVerifier},
            {"grant_type", "authorization_code"}, {"redirect_uri", redirectUri}});
    const HttpResponse answer = co_await web_.send({.method = "POST",
        .path = pages_.token,
        .json = parameters,
        .headers = {{"Content-Type", "application/x-www-form-urlencoded"}}});
    const auto token = nlohmann::json::parse(answer.body.toStdString(), nullptr, false);
    if (!token.is_object() || !token.contains("id_token") || !token["id_token"].is_string())
        throw std::runtime_error("Google returned no ID token");
    co_return QString::fromStdString(token["id_token"]);
}
