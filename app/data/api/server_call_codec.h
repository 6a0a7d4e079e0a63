#pragma once
#include "core/background.h"
#include "core/json/codec.h"
#include "server_call.h"

QByteArray targetOf(const QStringList &path, const Query &query);

template <class Result, class Body>
Task<Result> call(HttpClient &http, const char *method, QStringList path, Query query, Body body) {
    HttpRequest request{.method = method, .path = targetOf(path, query)};
    if constexpr (requires { Result::maxBodySize; }) request.maxBodySize = Result::maxBodySize;
    if constexpr (std::same_as<Body, FormPart>) {
        request.form = {body};
    } else if constexpr (!std::same_as<Body, std::monostate>) try {
            request.json = jsonBytes(encode(body));
        } catch (const NotEncodable &error) {
            throw HttpFailure(HttpFailure::Unknown, error.what());
        }
    const HttpResponse answer = co_await http.send(request);
    if constexpr (std::is_void_v<Result>) {
        // the page of a proxy, which responded in place of the server
        if (!answer.body.trimmed().isEmpty()) parseJson(answer.body);
    } else {
        // Large responses would block the UI thread.
        const auto read = [text = answer.body] { return decode<Result>(parseJson(text)); };
        if (answer.body.size() > 100'000) co_return co_await inBackground(read);
        co_return read();
    }
}
