#pragma once
#include "devserver/core/backend.h"

namespace dev {

/// A request with its parameters, for the handler.
struct Call {
    Backend &backend;
    const Request &request;
    // parameters from query, body and path; "me" is the ID of the signed-in account
    Json values;

    std::vector<Json> rows(std::string_view sql) const { return backend.data.rows(sql, values); }
    void run(std::string_view sql) const { rows(sql); }
    bool has(std::string_view sql) const { return !rows(sql).empty(); }
    Json row(std::string_view sql) const;      // null if there is none
    Json found(std::string_view sql) const;    // throws a 404 if there is none
    std::string text(const char *name) const;  // empty if missing
    Call with(const Json &more) const;         // a copy with these values
};

struct Route {
    // "{id}" matches any segment and names the parameter
    const char *method, *path;
    std::function<Response(Call &)> handler;
    bool open = false;  // doesn't need a session
};

/// Dispatches requests to the first matching route.
class Router {
public:
    explicit Router(std::vector<std::vector<Route>> subjects);
    const Route *find(const Request &request) const;
    static Response answer(const Route *route, Backend &backend, const Request &request);

private:
    std::vector<Route> routes_;
};

}  // namespace dev
