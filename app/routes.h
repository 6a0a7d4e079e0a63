#pragma once
#include "app.h"
#include "core/router.h"
#include "session.h"

using RouteTable = std::vector<Route>;
inline RouteTable operator+(RouteTable a, RouteTable b) {
    a.insert(a.end(), b.begin(), b.end());
    return a;
}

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

RouteTable authRoutes();
RouteTable shellRoutes();

/// The locations that are there from the start. Those of the features come with the sign-in, see
/// features.cpp.
inline Router::Table routeTable() {
    return {.routes = authRoutes() + shellRoutes(),
        .tabs = {"/words", "/wordbooks", "/assistant", "/quiz", "/settings", "/game-ocr"},
        .shell = "tabs",
        .fallback = "/splash"};
}
