#include "routes.h"

// Every feature behind the sign-in brings its locations here.
RouteTable idiomRoutes();
RouteTable settingsRoutes();

extern "C" Q_DECL_EXPORT void addFeatureRoutes(RouteTable &table) {
    table = table + idiomRoutes() + settingsRoutes() + laterRoutes();
}
