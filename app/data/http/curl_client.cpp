#include "curl_client.h"
#include "core/background.h"
#include "core/late_library.h"
#include "courier.h"

Task<HttpAnswer> CurlClient::send(HttpRequest request) {
    for (const auto &[name, value] : request.headers)
        if (value.contains('\r') || value.contains('\n')) throw HttpFailure(HttpFailure::Unknown, "A header can't hold several lines");
    prepare();
    co_await *hiring_;
    co_return co_await courier_->take(std::move(request));
}

void CurlClient::prepare() {
    if (!hiring_) hiring_ = hire();
}

/// Loading libcurl takes as long as drawing a page: it happens beside that, and only when there is something to send.
Task<> CurlClient::hire() {
    courier_ = co_await inBackground([] { return std::shared_ptr<Courier>(functionOf<Courier *()>("curl_courier", "hireCourier")()); });
}
