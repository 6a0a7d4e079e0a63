/*
 * Finds the route of an HTTP request, gathers its parameters in one JSON object and runs the
 * handler with it. Handlers reach the database through Call, which binds these values to the named
 * parameters of a statement. Router::answer() checks the route, the origin and the session in this
 * order, then runs the handler in a transaction. Exceptions derived from HttpError or
 * std::exception become responses there.
 */
#include "devserver/core/call.h"
#include "devserver/core/secrets.h"
#include <QByteArrayList>

namespace dev {

Json Call::row(std::string_view sql) const {
    auto rows = this->rows(sql);
    return rows.empty() ? Json() : std::move(rows[0]);
}

Json Call::found(std::string_view sql) const {
    auto row = this->row(sql);
    if (row.is_null()) throw HttpError{404, "NOT_FOUND", "There is no such thing."};
    return row;
}

// Null counts as missing, while a number or a list is refused with an error that names the field.
std::string Call::text(const char *name) const {
    const auto value = values.find(name);
    if (value == values.end() || value->is_null()) return {};
    if (!value->is_string())
        throw HttpError{400, "INVALID_INPUT", "A text is needed.", {{name, "A text is needed."}}};
    return *value;
}

// Values in `more` replace those of the same name. The copy refers to the same backend and
// request.
Call Call::with(const Json &more) const {
    Call copy = *this;
    copy.values.update(more);
    return copy;
}

static std::string decoded(QByteArray text) {
    return QByteArray::fromPercentEncoding(text).toStdString();
}

/// Parses "a=1&b=2", used by queries and HTML forms.
static void readPairs(const std::string &text, Json &into) {
    // Splitting and replacing come before decoding, so that encoded characters survive:
    // "a=1%2B2+3" gives "1+2 3" for a.
    for (const auto &pair : QByteArray::fromStdString(text).replace('+', ' ').split('&')) {
        const auto equals = pair.indexOf('=');
        // Skips pairs without a name or an equals sign, while "a=" gives an empty text. The last
        // of several equal names wins.
        if (equals > 0) into[decoded(pair.left(equals))] = decoded(pair.mid(equals + 1));
    }
}

/// Matches a path with the pattern of a route, and adds its parameters to `into`.
static bool fits(const char *pattern, const std::string &path, Json *into = nullptr) {
    const auto expected = QByteArray(pattern).split('/'),
               given = QByteArray::fromStdString(path).split('/');
    // "/v1/words/7" has four parts, the first one empty. A slash at the end adds another empty
    // part.
    if (expected.size() != given.size()) return false;
    for (qsizetype i = 0; i < given.size(); ++i) {
        if (!expected[i].startsWith('{')) {
            // Strips the braces, so "{id}" is stored as "id". Router::find() passes no `into` and
            // only tests the match.
            if (expected[i] != given[i]) return false;
        } else if (into) (*into)[expected[i].mid(1).chopped(1).toStdString()] = decoded(given[i]);
    }
    return true;
}

// Later sources replace earlier ones of the same name: first the query, then the body, and last
// the path.
static Json valuesOf(const Route &route, const Request &request) {
    auto values = Json::object();
    readPairs(request.query, values);
    const auto type = request.header("content-type");
    if (type.starts_with("application/x-www-form-urlencoded")) readPairs(request.body, values);
    else if (!request.body.empty() && !type.starts_with("multipart/")) {
        const auto body = request.json();
        if (!body.is_object())
            throw HttpError{400, "INVALID_INPUT", "The body must be a JSON object."};
        values.update(body);
    }
    fits(route.path, request.path, &values);
    // Only a session may tell the account. Without this, a request could name any account as "me".
    values.erase("me");
    return values;
}

/// Many requests tell their language only in the header, others not at all. Those use the one of
/// the application's previous requests.
static void storeLanguage(Call &call) {
    // Shortens a header such as "ko-KR,ko;q=0.9" to "ko". An explicit "locale" among the values
    // takes precedence.
    const std::string preferred = call.request.header("accept-language").substr(0, 2);
    if (call.text("locale").empty() && (preferred == "ko" || preferred == "en"))
        call.values["locale"] = preferred;
    if (call.text("locale").empty())
        call.values["locale"] =
            call.found("select language from accounts where id = :me")["language"];
    else call.run("update accounts set language = :locale where id = :me and language <> :locale");
}

Router::Router(std::vector<std::vector<Route>> subjects) {
    for (const auto &subject : subjects)
        routes_.insert(routes_.end(), subject.begin(), subject.end());
}

const Route *Router::find(const Request &request) const {
    // The order of the routes matters: a fixed path must precede a pattern that matches it too.
    for (const auto &route : routes_)
        if (request.method == route.method && fits(route.path, request.path)) return &route;
    return nullptr;
}

Response Router::answer(const Route *route, Backend &backend, const Request &request) {
    try {
        if (!route) throw HttpError{404, "NOT_FOUND", "There is no such address."};
        // browsers send it; only the form for a new password is a page of ours
        const auto origin = request.header("origin");
        if (!origin.empty() && origin != backend.url)
            throw HttpError{403, "FORBIDDEN", "Other web pages have no access."};
        // Parsing precedes the session check, so an unreadable body gives a 400 even to someone
        // who isn't signed in.
        Call call{backend, request, valuesOf(*route, request)};
        if (!route->open) {
            // The table holds only hashes of the access tokens, so the cookie is hashed for the
            // lookup.
            const Json access = {{"hash", hashOf(request.cookie("access"))}};
            const auto session = backend.data.rows(
                "select accountId, spentHash from sessions where accessHash = :hash and "
                "accessUntil > now() and accountId is not null",
                access);
            if (session.empty()) throw HttpError{401, "UNAUTHORIZED", "Sign in first."};
            if (!session[0]["spentHash"].is_null())
                backend.data.rows(
                    "update sessions set spentHash = null where accessHash = :hash", access);
            call.values["me"] = session[0]["accountId"];
            storeLanguage(call);
        }
        Response answer;
        // If the handler throws, even an HttpError, its changes are rolled back. The updates of
        // session and language above are outside the transaction and stay.
        backend.data.atomically([&] { answer = route->handler(call); });
        return answer;
    } catch (const HttpError &refusal) {
        return refusal.answer();
    } catch (const std::exception &failure) {
        backend.options.report(request.method + " " + request.path + " failed: " + failure.what());
        // Logic errors count as bad input too, since functions such as std::stoll throw them for
        // texts they can't convert.
        const bool unreadable = dynamic_cast<const Json::exception *>(&failure) ||
            dynamic_cast<const std::logic_error *>(&failure);
        if (unreadable) return HttpError{400, "INVALID_INPUT", "This can't be read."}.answer();
        return HttpError{500, "INTERNAL_ERROR", "The server failed."}.answer();
    }
}

}  // namespace dev
