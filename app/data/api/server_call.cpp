#include "core/background.h"
#include "server_call_codec.h"
#include <QUrl>

/// A segment that others would fold ("..") could name something else on the server.
static QByteArray segment(const QString &text) {
    if (text.isEmpty() || text == "." || text == "..") throw HttpFailure(HttpFailure::Unknown, "a part of the path is missing");
    return "/" + QUrl::toPercentEncoding(text);
}

QByteArray targetOf(const QStringList &path, const Query &query) {
    QByteArray target = "/v1";
    for (const QString &part : path) target += segment(part);
    char mark = '?';
    for (const auto &[key, value] : query) {
        if (!value.text) continue;
        target += mark + QByteArray(key) + '=' + QUrl::toPercentEncoding(*value.text);
        mark = '&';
    }
    return target;
}

/// A long answer is read in the background: hundreds of words take longer than the screen may stand still.
Task<std::shared_ptr<const Json>> contentOf(HttpClient &, HttpAnswer answer) {
    const auto read = [body = answer.body] { return std::make_shared<const Json>(parseJson(body)); };
    const auto content = answer.body.size() > 100'000 ? co_await inBackground(read) : read();
    if (content->is_null()) throw JsonNullError("an answer without content");
    co_return content;
}
