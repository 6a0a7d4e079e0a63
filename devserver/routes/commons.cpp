/*
 * Makes up its answers from the request alone. `search` returns file titles, `about` turns a title
 * into addresses and licence data, and `picture` serves the image. The paths of the routes begin
 * with the host name of the real service.
 */
#include "devserver/core/content.h"
#include "devserver/routes/routes.h"
#include <QUrl>

namespace dev {

// Emulates the image search of Wikimedia Commons, with results for any query.

static std::string encoded(const std::string &text) {
    // Also encodes slashes, so that a name remains a single segment of the path and fits the route
    // of `picture`.
    return QUrl::toPercentEncoding(QString::fromStdString(text)).toStdString();
}

static Response search(const std::string &query) {
    Json found = Json::array();
    for (const char *kind : {" in the morning.jpg", " (map).svg", " at night.jpg"})
        found.push_back({{"ns", 6}, {"title", "File:" + query + kind}});
    return Json{{"query", {{"search", found}}}};
}

static Response about(const std::string &title) {
    // Cuts off "File:" and joins the words: "File:cat at night.jpg" becomes "cat_at_night.jpg".
    const auto name = encoded(QString::fromStdString(title).mid(5).replace(' ', '_').toStdString());
    // The artist is given as HTML with a link and an entity, which a client has to turn into text.
    const Json information{
        {"thumburl",
            "https://upload.wikimedia.org/wikipedia/commons/thumb/a/ab/" + name + "/512px-" + name},
        {"thumbwidth", 512}, {"thumbheight", 341},
        {"descriptionurl", "https://commons.wikimedia.org/wiki/File:" + name},
        {"extmetadata",
            {{"Artist", {{"value", "<a href=\"https://example.org\">Mori &amp; Hayashi</a>"}}},
                {"LicenseShortName", {{"value", "CC BY-SA 4.0"}}}}}};
    return Json{{"query",
        {{"pages", Json::array({{{"title", title}, {"imageinfo", Json::array({information})}}})}}}};
}

/// An image named "huge" has 200 MB.
static Response picture(Call &call) {
    if (call.text("name").starts_with("huge")) {
        Response endless(200, {}, "image/jpeg");
        // Sent as 200 pieces of 1 MiB instead of one body.
        endless.stream.assign(200, {std::string(1 << 20, 'x')});
        return endless;
    }
    // The remainder plus 1 gives 1 to 3, and a name keeps its picture while the server runs.
    const auto number = std::hash<std::string>()(call.text("name")) % 3 + 1;
    return {200, builtIn(("pictures/" + std::to_string(number) + ".jpg").c_str()), "image/jpeg"};
}

std::vector<Route> commonsRoutes() {
    return {
        {"GET", "/commons.wikimedia.org/w/api.php",
            [](Call &call) {
                // Any request that isn't a search is taken as one for the details of a title.
                return call.text("list") == "search" ? search(call.text("srsearch"))
                                                     : about(call.text("titles"));
            },
            true},
        {"GET", "/upload.wikimedia.org/wikipedia/commons/thumb/{a}/{b}/{name}/{size}", picture,
            true},
    };
}

}  // namespace dev
