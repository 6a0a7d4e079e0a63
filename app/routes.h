#pragma once
#include "core/router.h"

using RouteTable = std::vector<Route>;
inline RouteTable operator+(RouteTable a, RouteTable b) { a.insert(a.end(), b.begin(), b.end()); return a; }

RouteTable authRoutes();
RouteTable idiomRoutes();
RouteTable shellRoutes();
RouteTable settingsRoutes();
RouteTable laterRoutes();

/// Every location of the application.
inline Router::Table routeTable() {
    return {.routes = authRoutes() + idiomRoutes() + shellRoutes() + settingsRoutes() + laterRoutes(),
            .tabs = {"/words", "/wordbooks", "/assistant", "/quiz", "/settings", "/game-ocr"},
            .shell = "tabs",
            .fallback = "/splash"};
}
