/*
 * Searches Wikimedia Commons for files and loads single thumbnails. find() turns a query into file
 * names, and fetch() turns one name into a decoded image with attribution and description page.
 * Both send their request through ask() and download(), so status, content type and size limit are
 * handled in one place. HTTP and JSON errors end as an empty optional, while an empty list means a
 * search without usable results.
 */
#include "commons_pictures.h"
#include "config/env.h"
#include "core/background.h"
#include "core/picture.h"
#include "domain/text/letters.h"
#include <QRegularExpression>
#include <QUrlQuery>

using namespace std::chrono_literals;

namespace {

// The sizes are limits in bytes for a response body: 32 << 10 is 32 KiB and 3 << 20 is 3 MiB. The
// last value counts files.
constexpr qsizetype searchSize = 32 << 10, informationSize = 64 << 10, pictureSize = 3 << 20,
                    mostPictures = 3;

/// The string at a path in JSON, or empty.
QString textAt(const Json &json, std::initializer_list<const char *> path) {
    const Json *at = &json;
    for (const char *key : path) {
        // end() stands in for a value that isn't an object, so that find() isn't called on a
        // string or list. A missing key gives an empty string.
        const auto found = at->is_object() ? at->find(key) : at->end();
        if (!at->is_object() || found == at->end()) return {};
        at = &*found;
    }
    return at->is_string() ? QString::fromStdString(at->get_ref<const std::string &>()) : QString();
}

/// The element of a list that must have exactly one.
Json onlyOne(const Json &json, const char *key) {
    const Json list = json.is_object() ? json.value(key, Json()) : Json();
    if (!list.is_array() || list.size() != 1 || !list[0].is_object())
        throw JsonFormatError("not one " + std::string(key));
    return list[0];
}

/// Removes HTML tags from names and licences.
QString plain(QString text) {
    static const QRegularExpression tags("<[^>]*>"),
        spaces("\\s+", QRegularExpression::UseUnicodePropertiesOption);
    text.remove(tags);
    // The ampersand must come last: "&amp;lt;" becomes "&lt;", whereas replacing it first would
    // decode the text twice and give "<".
    for (const auto &[entity, letter] : {std::pair("&apos;", "'"), {"&#39;", "'"}, {"&quot;", "\""},
             {"&lt;", "<"}, {"&gt;", ">"}, {"&nbsp;", " "}, {"&amp;", "&"}})
        text.replace(entity, letter);
    return firstCharacters(text.remove(Commons::unseen()).replace(spaces, " ").trimmed(), 180);
}

/// Validates the URL of a thumbnail.
QUrl thumbnailUrl(const QString &text) {
    const QUrl given(text);
    if (given.host() != Commons::uploads && given.host() != Commons::thumbnails) return {};
    // Only host and path are carried over, so a query or fragment is dropped. Credentials, another
    // scheme or another port give an empty URL; a missing port counts as 443.
    QUrl url("https://" + given.host());
    url.setPath(given.path());
    return given.scheme() == "https" && given.userInfo().isEmpty() && given.port(443) == 443 &&
            CommonsImageFile::fromUri(url) && CommonsImageFile::fromTitle(url.fileName())
        ? url
        : QUrl();
}

}  // namespace

/// The flavour `local` uses the emulation of the development server.
QByteArray CommonsPictures::addressOf(const QUrl &url) const {
    // RemoveScheme leaves "//host/path" and mid(2) cuts the slashes, so the host becomes the first
    // part of the path on the server.
    return Env::resolveFlavor() == AppFlavor::local
        ? server_ + '/' + url.toEncoded(QUrl::RemoveScheme).mid(2)
        : url.toEncoded();
}

Task<QByteArray> CommonsPictures::download(
    QUrl url, qsizetype most, QByteArrayList types, std::stop_token stop) {
    const HttpResponse answer = co_await web_.send({.path = addressOf(url),
        .headers = {{"User-Agent", agent_}},
        .receiveTimeout = 10s,
        .maxBodySize = most,
        .stop = stop});
    // Parameters are cut off, so "Image/PNG; q=1" is compared as "image/png".
    const QByteArray type = answer.header("content-type").split(';')[0].trimmed().toLower();
    if (answer.status != 200 || !types.contains(type) || answer.body.isEmpty())
        throw HttpFailure(HttpFailure::BadResponse, "no " + types[0].toStdString());
    co_return answer.body;
}

Task<Json> CommonsPictures::ask(
    QList<std::pair<QString, QString>> parameters, qsizetype most, std::stop_token stop) {
    QUrlQuery query;
    // Values are encoded here because QUrlQuery leaves a "+" as it is, which servers commonly read
    // as a space; "a+b" is sent as "a%2Bb".
    for (const auto &[name, value] : parameters)
        query.addQueryItem(name, QString::fromLatin1(QUrl::toPercentEncoding(value)));
    QUrl url("https://" + Commons::pages + "/w/api.php");
    url.setQuery(query);
    co_return parseJson(co_await download(url, most, {"application/json"}, stop));
}

Task<std::optional<QList<CommonsImageFile>>> CommonsPictures::find(
    QString text, std::stop_token stop) {
    QList<CommonsImageFile> files;
    const auto query = Commons::searchQuery(text);
    // An unsuitable query makes no request and gives an empty list, not the nothing that stands
    // for a failure.
    if (!query) co_return files;
    try {
        // Asks for 8 results although 3 are kept, since some may be skipped below.
        const Json answer = co_await ask(
            {{"action", "query"}, {"list", "search"}, {"srsearch", *query}, {"srnamespace", "6"},
                {"srlimit", "8"}, {"srprop", ""}, {"formatversion", "2"}, {"format", "json"}},
            searchSize, stop);
        if (!answer.is_object() || !answer.value("query", Json()).is_object() ||
            !answer["query"].value("search", Json()).is_array())
            co_return std::nullopt;
        for (const Json &found : answer["query"]["search"]) {
            const QString title = textAt(found, {"title"});
            const auto file = title.startsWith("File:") ? CommonsImageFile::fromTitle(title.mid(5))
                                                        : std::nullopt;
            if (file && !files.contains(*file) && files.size() < mostPictures) files += *file;
        }
        co_return files;
    } catch (const HttpFailure &) {
    } catch (const JsonError &) {}
    co_return std::nullopt;
}

Task<std::optional<CommonsThumbnail>> CommonsPictures::fetch(
    CommonsImageFile file, std::stop_token stop) {
    try {
        const Json answer = co_await ask(
            {{"action", "query"}, {"titles", "File:" + file.name}, {"prop", "imageinfo"},
                {"iiprop", "url|extmetadata"}, {"iiurlwidth", "512"},
                {"iiextmetadatafilter", "Artist|LicenseShortName"}, {"formatversion", "2"},
                {"format", "json"}},
            informationSize, stop);
        const Json about =
            onlyOne(onlyOne(answer.is_object() ? answer.value("query", Json()) : Json(), "pages"),
                "imageinfo");
        const Json width = about.value("thumbwidth", Json()),
                   height = about.value("thumbheight", Json());
        const QUrl picture = thumbnailUrl(textAt(about, {"thumburl"})),
                   description(textAt(about, {"descriptionurl"}));
        const auto described = description.host() == Commons::pages
            ? CommonsImageFile::fromUri(description)
            : std::nullopt;
        const QString licence = plain(textAt(about, {"extmetadata", "LicenseShortName", "value"})),
                      artist = plain(textAt(about, {"extmetadata", "Artist", "value"}));
        // The types are checked before the values. The width may not exceed the 512 requested, and
        // a wrong size is refused before the picture is downloaded.
        const bool small = width.is_number_integer() && height.is_number_integer() && width >= 1 &&
            width <= 512 && height >= 1 && height <= 2048;
        // An image without a licence text is refused, whereas a missing artist is tolerated below.
        if (!small || !picture.isValid() || !described || licence.isEmpty()) co_return std::nullopt;
        const QByteArray bytes = co_await download(
            picture, pictureSize, {"image/jpeg", "image/png", "image/webp"}, stop);
        // Artist "A" and licence "B" give "A · B". The page is rebuilt from the parsed file name,
        // not taken over from the response.
        co_return CommonsThumbnail{
            .attribution = artist.isEmpty() ? licence : artist + " · " + licence,
            .image = co_await inBackground([bytes] { return decodePicture(bytes, FromElsewhere); }),
            .page = described->page()};
    } catch (const HttpFailure &) {
    } catch (const JsonError &) {}
    co_return std::nullopt;
}
