#include "curl_client.h"
#include "core/background.h"
#include "core/lazy_library.h"
#include "curl_plugin.h"
#include <QElapsedTimer>
#include <QLoggingCategory>
#include <QRegularExpression>
#include <QUrl>

Q_LOGGING_CATEGORY(httpLog, "quelta.http", QtWarningMsg)

/// Method and path for the log, without the query and with all identifiers, names and tokens
/// replaced by "*".
static QString nameOf(const HttpRequest &request) {
    static const QRegularExpression named("(?<=/)(?!v1/)[^/]*[^/a-z-][^/]*");
    return QString::fromLatin1(request.method) + ' ' +
        QUrl::fromEncoded(request.path).path(QUrl::FullyEncoded).replace(named, "*");
}

Task<HttpResponse> CurlClient::send(HttpRequest request) {
    for (const auto &[name, value] : request.headers)
        if (value.contains('\r') || value.contains('\n'))
            throw HttpFailure(HttpFailure::Unknown, "A header can't hold several lines");
    prepare();
    co_await *loading_;
    const QString name = nameOf(request);
    QElapsedTimer time;
    time.start();
    const auto log = [&](const char *outcome) {
        qCDebug(httpLog, "%s: %s after %lld ms", qPrintable(name), outcome, time.elapsed());
    };
    try {
        const HttpResponse answer = co_await plugin_->send(std::move(request));
        log("answered");
        co_return answer;
    } catch (const HttpFailure &failure) {
        log(failure.what());
        throw;
    }
}

void CurlClient::prepare() {
    if (!loading_) loading_ = loadPlugin();
}

/// Loading libcurl takes as long as drawing a page, so it happens in the background and only before
/// the first request.
Task<> CurlClient::loadPlugin() {
    plugin_ = co_await inBackground([] {
        return std::shared_ptr<CurlPlugin>(
            resolveFunction<CurlPlugin *()>("curl_plugin", "createCurlPlugin")());
    });
}
