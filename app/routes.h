#pragma once
#include "core/router.h"

using RouteTable = std::vector<Route>;
inline RouteTable operator+(RouteTable a, RouteTable b) {
    a.insert(a.end(), b.begin(), b.end());
    return a;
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
