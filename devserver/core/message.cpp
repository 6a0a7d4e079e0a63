/*
 * Reads headers and cookies of a request, and turns a thrown HttpError into a JSON response.
 * Header names match in any case, cookie names exactly; what is missing reads as an empty string.
 */
#include "devserver/core/message.h"
#include <QByteArrayList>

namespace dev {

std::string Request::header(std::string_view name) const {
    for (const auto &[key, value] : headers)
        if (!qstrnicmp(key.data(), key.size(), name.data(), name.size())) return value;
    return {};
}

std::string Request::cookie(std::string_view name) const {
    for (const auto &part : QByteArray::fromStdString(header("cookie")).split(';')) {
        const auto cookie = part.trimmed();
        const auto equals = cookie.indexOf('=');
        // Only the first equals sign separates: a=b=c has the value b=c.
        if (equals > 0 && cookie.left(equals) == QByteArrayView(name.data(), name.size()))
            return cookie.mid(equals + 1).toStdString();
    }
    return {};
}

Response HttpError::answer() const {
    Response answer(Json{{"code", code}, {"detail", detail}, {"errors", errors}});
    answer.status = status;
    return answer;
}

}  // namespace dev
