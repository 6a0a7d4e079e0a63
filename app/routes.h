#pragma once
#include "app.h"

using RouteTable = std::vector<Route>;

/// A view model that ends with its page, made of the session, the server client or the application.
template <class Model>
PageModel ownModel(App &app, const Location &) {
    if constexpr (std::constructible_from<Model, Session &>)
        return std::make_unique<Model>(*app.session);
    else if constexpr (std::constructible_from<Model, QueltaApiClient &>)
        return std::make_unique<Model>(app.session->api);
    else return std::make_unique<Model>(app);
}
/// One that the session keeps, as the learner left it.
template <class Model>
PageModel keptModel(App &app, const Location &) {
    return app.session->service<Model>();
}
