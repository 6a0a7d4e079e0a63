#pragma once
#include "app.h"

using RouteTable = std::vector<Route>;

/// Creates the view model for its page. Its argument is the session, the server client or the
/// application.
template <class Model>
PageModel ownModel(App &app, const Location &) {
    if constexpr (std::constructible_from<Model, Session &>)
        return std::make_unique<Model>(*app.session);
    else if constexpr (std::constructible_from<Model, QueltaApiClient &>)
        return std::make_unique<Model>(app.session->api);
    else return std::make_unique<Model>(app);
}
/// Uses a view model of the session, which outlives the page.
template <class Model>
PageModel keptModel(App &app, const Location &) {
    return app.session->service<Model>();
}
