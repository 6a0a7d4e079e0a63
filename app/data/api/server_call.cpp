#include "server_call_codec.h"
#include <QUrl>

/// Percent-encodes a path segment. "." and ".." would be resolved to another path.
static QByteArray segment(const QString &text) {
    if (text.isEmpty() || text == "." || text == "..")
        throw HttpFailure(HttpFailure::Unknown, "a part of the path is missing");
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
