#include "devserver/routes/account.h"
#include "devserver/routes/routes.h"
#include <QByteArray>

namespace dev {

static Response profile(Call &call) {
    return call.found(
        "select avatarUrl, jlptLevel, nickname, studyPurpose from accounts where id = :me");
}

static Response update(Call &call) {
    call.run(
        R"(update accounts set jlptLevel = coalesce(:jlptLevel, jlptLevel), nickname = nullif(coalesce(:nickname, nickname), ''),
                                    studyPurpose = nullif(coalesce(:studyPurpose, studyPurpose), '') where id = :me)");
    return profile(call);
}

/// The uploaded file.
static QByteArray uploaded(const Request &request) {
    const auto type = QByteArray::fromStdString(request.header("content-type"));
    const auto boundary = type.mid(type.indexOf("boundary=") + 9).replace('"', "");
    const auto body = QByteArray::fromStdString(request.body);
    const auto begin = body.indexOf("\r\n\r\n", body.indexOf("name=\"file\"")) + 4;
    const auto end = body.indexOf("\r\n--" + boundary, begin);
    if (!type.startsWith("multipart/form-data") || begin < 4 || end < 0)
        throw HttpError{400, "INVALID_INPUT", "A file is needed."};
    return body.mid(begin, end - begin);
}

static const char *typeOf(const QByteArray &picture) {
    if (picture.startsWith("\xff\xd8\xff")) return "image/jpeg";
    if (picture.startsWith("\x89PNG\r\n")) return "image/png";
    if (picture.startsWith("RIFF") && picture.mid(8, 4) == "WEBP") return "image/webp";
    throw HttpError{400, "UNSUPPORTED_TYPE", "Use JPG, PNG or WebP."};
}

static Response uploadAvatar(Call &call) {
    const auto picture = uploaded(call.request);
    if (picture.size() > 5 * 1024 * 1024)
        throw HttpError{413, "TOO_LARGE", "The picture is larger than 5 MB."};
    call.values.update(
        {{"type", typeOf(picture)}, {"picture", Json::binary({picture.begin(), picture.end()})}});
    call.run("replace into avatars values (newId(), :me, :type, :picture)");
    call.run(
        "update accounts set avatarUrl = '/v1/avatars/' || (select id from avatars where accountId "
        "= :me) where id = :me");
    return accountOf(call);
}

static Response avatar(Call &call) {
    const auto found = call.found("select type, picture from avatars where id = :id");
    const auto &picture = found["picture"].get_binary();
    return {200, {picture.begin(), picture.end()}, found["type"]};
}

std::vector<Route> profileRoutes() {
    return {
        {"GET", "/v1/profile", profile},
        {"PUT", "/v1/profile", update},
        {"POST", "/v1/profile/avatar", uploadAvatar},
        {"GET", "/v1/avatars/{id}", avatar, true},
    };
}

}  // namespace dev
