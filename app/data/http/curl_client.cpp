#include "curl_client.h"
#include "core/background.h"
#include "core/late_library.h"
#include "courier.h"

CurlClient::CurlClient() : hiring_(hire()) {}

Task<HttpAnswer> CurlClient::send(HttpRequest request) {
    for (const auto &[name, value] : request.headers)
        if (value.contains('\r') || value.contains('\n')) throw HttpFailure(HttpFailure::Unknown, "A header can't hold several lines");
    co_await hiring_;
    co_return co_await courier_->take(std::move(request));
}

/// Loading libcurl takes as long as drawing a page: it happens beside that.
Task<> CurlClient::hire() {
    courier_ = co_await inBackground([] { return std::shared_ptr<Courier>(functionOf<Courier *()>("curl_courier", "hireCourier")()); });
}
