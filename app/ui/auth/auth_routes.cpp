#include "routes.h"

Routes authRoutes() {
    return {{"/splash", "Auth/SplashPage", [](App &, auto &) -> PageModel { return std::make_unique<QObject>(); }, Route::Above}};
}
