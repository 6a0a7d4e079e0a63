#include "curl_client.h"
#include "core/background.h"
#include "courier.h"
#include <QLibrary>

CurlClient::CurlClient() : hiring_(hire()) {}

Task<HttpAnswer> CurlClient::send(HttpRequest request) {
    for (const auto &[name, value] : request.headers)
        if (value.contains('\r') || value.contains('\n')) throw HttpFailure(HttpFailure::Unknown, "A header can't hold several lines");
    co_await hiring_;
    co_return co_await courier_->take(std::move(request));
}

/// Loading libcurl takes as long as drawing a page: it happens beside that.
Task<> CurlClient::hire() {
    const QString file = QCoreApplication::applicationDirPath() + "/libcurl_courier";
    courier_ = co_await inBackground([file] {
        QLibrary library(file);
        const auto hireCourier = reinterpret_cast<Courier *(*)()>(library.resolve("hireCourier"));
        if (!hireCourier) qFatal("%s", qPrintable(library.errorString()));
        return std::shared_ptr<Courier>(hireCourier());
    });
}
