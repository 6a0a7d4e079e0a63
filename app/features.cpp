#include "routes.h"

// Every feature behind the sign-in brings its locations here.
RouteTable idiomRoutes();
RouteTable listenRoutes();
RouteTable practiceRoutes();
RouteTable quizRoutes();
RouteTable settingsRoutes();
RouteTable wordRoutes();

extern "C" Q_DECL_EXPORT void addFeatureRoutes(RouteTable &table) {
    table = table + idiomRoutes() + listenRoutes() + practiceRoutes() + quizRoutes() + settingsRoutes() + wordRoutes() + laterRoutes();
}
