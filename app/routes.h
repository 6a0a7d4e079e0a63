#pragma once
#include "core/router.h"

using RouteTable = std::vector<Route>;
inline RouteTable operator+(RouteTable a, RouteTable b) { a.insert(a.end(), b.begin(), b.end()); return a; }

RouteTable authRoutes();
RouteTable shellRoutes();
RouteTable laterRoutes();
