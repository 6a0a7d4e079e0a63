#include "app.h"
#include "routes.h"

App::App() : router(engine_, *this, authRoutes(), {}, [](const QString &) { return QString(); }) {
    engine_.provide(router);
    engine_.provide(texts);
    router.go("/splash");
}
