#pragma once
#include "data/json/codec.h"
#include "server_call.h"

QByteArray targetOf(const QStringList &path, const Query &query);
Task<std::shared_ptr<const Json>> contentOf(HttpClient &http, HttpAnswer answer);

template <class Result, class Body>
Task<Result> call(HttpClient &http, const char *method, QStringList path, Query query, Body body) {
    HttpRequest request{.method = method, .path = targetOf(path, query)};
    if constexpr (std::same_as<Body, FormPart>) {
        request.form = {body};
    } else if constexpr (!std::same_as<Body, std::monostate>) try {
        request.json = jsonText(encode(body));
    } catch (const NotEncodable &error) {
        throw HttpFailure(HttpFailure::Unknown, error.what());
    }
    const HttpAnswer answer = co_await http.send(request);
    if constexpr (!std::is_void_v<Result>) co_return decode<Result>(*co_await contentOf(http, answer));
}
