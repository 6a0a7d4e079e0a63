#include "routes.h"

// Every feature behind the sign-in brings its locations here.
RouteTable basicsRoutes();
RouteTable idiomRoutes();
RouteTable listenRoutes();
RouteTable practiceRoutes();
RouteTable quizRoutes();
RouteTable quizSettingsRoutes();
RouteTable scanRoutes();
RouteTable settingsRoutes();
RouteTable wordbookRoutes();
RouteTable wordFormRoutes();
RouteTable wordRoutes();

extern "C" Q_DECL_EXPORT void addFeatureRoutes(RouteTable &table) {
    for (const auto routes : {basicsRoutes, idiomRoutes, listenRoutes, practiceRoutes, quizRoutes, quizSettingsRoutes, scanRoutes, settingsRoutes, wordbookRoutes, wordFormRoutes, wordRoutes, laterRoutes}) table = table + routes();
}
