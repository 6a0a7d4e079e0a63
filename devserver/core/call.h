#pragma once
#include "devserver/core/backend.h"

namespace dev {

/// One request in the hands of its handler.
struct Call {
    Backend &backend;
    const Request &request;
    // all that the request names in its query, body and path; "me" is the account that is signed in
    Json values;

    std::vector<Json> rows(std::string_view sql) const { return backend.data.rows(sql, values); }
    void run(std::string_view sql) const { rows(sql); }
    Json row(std::string_view sql) const;      // null when there is none
    Json found(std::string_view sql) const;    // refused with 404 when there is none
    std::string text(const char *name) const;  // empty when it is missing
};

struct Route {
    // a part "{id}" stands for any text and gives it that name
    const char *method, *path;
    std::function<Response(Call &)> handler;
    bool open = false;  // needs nobody signed in
};

/// Finds the route of a request and answers it. The first route that fits is taken.
class Router {
public:
    explicit Router(std::vector<std::vector<Route>> subjects);
    const Route *find(const Request &request) const;
    static Response answer(const Route *route, Backend &backend, const Request &request);

private:
    std::vector<Route> routes_;
};

}  // namespace dev
