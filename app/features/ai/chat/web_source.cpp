#include "web_source.h"
#include "domain/text/letters.h"
#include <QRegularExpression>

/// Only allows HTTPS URLs with a public host name.
static bool mayBeShown(const QUrl &url) {
    static const QRegularExpression publicHost(
        "\\A(?:[a-z0-9](?:[a-z0-9-]*[a-z0-9])?\\.)+[a-z][a-z0-9-]*\\z");
    return url.isValid() && url.scheme() == "https" && url.userInfo().isEmpty() &&
        url.port(443) == 443 && publicHost.match(url.host(QUrl::EncodeUnicode)).hasMatch();
}

static QString titleOf(const Json &source, const QUrl &url) {
    static const QRegularExpression unseen(
        "[\\x{0}-\\x{1f}\\x{7f}\\x{202a}-\\x{202e}\\x{2066}-\\x{2069}]");
    const auto given = source.find("title");
    QString title =
        given != source.end() && given->is_string() ? QString::fromStdString(*given) : QString();
    title = firstCharacters(title.remove(unseen).trimmed(), 160);
    return title.isEmpty() ? url.host() : title;
}

WebSource WebSource::shifted(int by) const {
    WebSource moved = *this;
    if (end) moved.end = *end + by;
    return moved;
}

Json WebSource::toJson() const {
    Json json{
        {"url", url.toString(QUrl::FullyEncoded).toStdString()}, {"title", title.toStdString()}};
    if (end) json["end"] = *end;
    return json;
}

QList<WebSource> WebSource::parse(const QList<Json> &raw) {
    QList<WebSource> sources;
    for (const Json &source : raw) {
        if (sources.size() == 12) break;
        if (!source.is_object() || !source.contains("url") || !source["url"].is_string()) continue;
        const QString address = QString::fromStdString(source["url"]);
        const QUrl url(address);
        if (address.size() > 2048 || !mayBeShown(url) ||
            std::ranges::find(sources, url, &WebSource::url) != sources.end())
            continue;
        WebSource &next = sources.emplaceBack();
        next.url = url;
        next.title = titleOf(source, url);
        if (source.contains("end") && source["end"].is_number_integer() && source["end"] >= 0)
            next.end = int(source["end"]);
    }
    return sources;
}
