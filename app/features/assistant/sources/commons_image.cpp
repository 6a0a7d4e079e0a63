#include "commons_image.h"
#include <QUrlQuery>

static bool isSafe(const QUrl &url) {
    return url.isValid() && url.scheme() == "https" && url.userInfo().isEmpty() &&
        url.port(443) == 443;
}
static QStringList segmentsOf(const QUrl &url) {
    return url.path(QUrl::FullyDecoded).mid(1).split('/');
}

const QRegularExpression &Commons::unseen() {
    static const QRegularExpression unseen(
        "[\\x{0}-\\x{1f}\\x{7f}\\x{202a}-\\x{202e}\\x{2066}-\\x{2069}]");
    return unseen;
}

std::optional<QString> Commons::searchQuery(const QString &text) {
    const QString query = text.trimmed();
    return query.isEmpty() || query.toUcs4().size() > 80 || query.contains(unseen())
        ? std::nullopt
        : std::optional(query);
}

std::optional<CommonsImageFile> CommonsImageFile::fromTitle(const QString &title) {
    static const QRegularExpression forbidden("[/\\\\|#?<>]"),
        picture("\\.(?:jpe?g|png|webp)\\z", QRegularExpression::CaseInsensitiveOption);
    if (title.size() >= 256 || title.contains(forbidden) || title.contains(Commons::unseen()) ||
        !title.contains(picture))
        return {};
    return CommonsImageFile{QString(title).replace(' ', '_')};
}

QUrl CommonsImageFile::page() const {
    return QUrl("https://" + Commons::pages +
        "/wiki/File:" + QString::fromLatin1(QUrl::toPercentEncoding(name)));
}

std::optional<CommonsImageFile> CommonsImageFile::fromUri(const QUrl &url) {
    if (!isSafe(url) || url.hasQuery() || url.hasFragment()) return {};
    const QStringList path = segmentsOf(url);
    if (url.host() == Commons::pages)
        return path.size() == 2 && path[0] == "wiki" && path[1].startsWith("File:")
            ? fromTitle(path[1].mid(5))
            : std::nullopt;
    if ((url.host() != Commons::uploads && url.host() != Commons::thumbnails) ||
        path.value(0) != "wikipedia" || path.value(1) != "commons")
        return {};
    if (path.size() == 5) return fromTitle(path[4]);
    return path.size() == 7 && path[2] == "thumb" ? fromTitle(path[5]) : std::nullopt;
}

std::optional<QString> commonsImageQueryFromUri(const QUrl &url) {
    if (!isSafe(url) || url.host() != Commons::pages || url.path() != "/wiki/Special:MediaSearch" ||
        url.hasFragment())
        return {};
    const QUrlQuery query(QString(url.query(QUrl::FullyEncoded)).replace('+', "%20"));
    const QStringList types = query.allQueryItemValues("type", QUrl::FullyDecoded),
                      searches = query.allQueryItemValues("search", QUrl::FullyDecoded);
    return types == QStringList("image") && searches.size() == 1 ? Commons::searchQuery(searches[0])
                                                                 : std::nullopt;
}

QList<QUrl> commonsLinksIn(const QString &text) {
    static const QRegularExpression link(
        "https://(?:commons\\.wikimedia\\.org/wiki/"
        "(?:File:|Special:MediaSearch\\?)|(?:upload|thumb)\\.wikimedia\\.org/wikipedia/commons/"
        ")[^\\s<>()\"\\[\\]`]+",
        QRegularExpression::CaseInsensitiveOption);
    QList<QUrl> links;
    for (const auto &match : link.globalMatch(text)) links += QUrl(match.captured());
    return links;
}
