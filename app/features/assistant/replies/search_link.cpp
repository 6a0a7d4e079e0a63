#include "search_link.h"
#include <QRegularExpression>
#include <QUrlQuery>

static const QString host = "www.google.com";

QUrl SearchLink::url() const {
    QUrlQuery asked;
    asked.addQueryItem("q", QString::fromLatin1(QUrl::toPercentEncoding(query)));
    if (forImages) asked.addQueryItem("tbm", "isch");
    QUrl url("https://" + host + "/search");
    url.setQuery(asked);
    return url;
}

/// Decodes form encoding, in which "+" is a space. Returns nothing for invalid UTF-8.
static std::optional<QString> decoded(const QString &part) {
    static const QRegularExpression broken("%(?![0-9A-Fa-f]{2})");
    if (part.contains(broken)) return {};
    const QString text = QString::fromUtf8(
        QByteArray::fromPercentEncoding(QString(part).replace('+', ' ').toUtf8()));
    return text.contains(QChar::ReplacementCharacter) ? std::nullopt : std::optional(text);
}

std::optional<SearchLink> searchLinkOf(const QString &link) {
    const QUrl url(link, QUrl::StrictMode);
    if (!url.isValid() || url.scheme() != "https" || url.host() != host || url.port(443) != 443 ||
        !url.userInfo().isEmpty() || url.path() != "/search" || url.hasFragment())
        return {};
    std::optional<SearchLink> found;
    bool forImages = false;
    for (const QString &parameter : url.query(QUrl::FullyEncoded).split('&')) {
        const auto equals = parameter.indexOf('=');
        const auto value = decoded(equals < 0 ? QString() : parameter.mid(equals + 1));
        const QString name = parameter.left(equals);
        if (name == "q" && value && !found) found = SearchLink{value->trimmed()};
        else if (name == "tbm" && value == "isch" && !forImages) forImages = true;
        else return {};
    }
    static const QRegularExpression unseen(
        "[\\x{0}-\\x{1f}\\x{7f}\\x{202a}-\\x{202e}\\x{2066}-\\x{2069}]");
    if (!found || found->query.isEmpty() || found->query.toUcs4().size() > 80 ||
        found->query.contains(unseen))
        return {};
    found->forImages = forImages;
    return found;
}
