#include "app.h"
#include "later.h"
#include "routes.h"

// The places of the pages that are still to come. A page that arrives takes its line into the table of its own folder.

static Route later(const QString &path, const QString &titleKey, Page::Where where = Page::Tab) {
    const bool first = path.count('/') == 1;
    return {path, "Shell/LaterPage", [=](App &app, auto &) -> PageModel { return std::make_unique<Later>(app.texts, titleKey, first); }, where};
}

static Route leadsTo(const QString &path, const QString &other) {
    return {path, {}, {}, Page::Above, [other](const Location &) { return other; }};
}

RouteTable laterRoutes() {
    return {
        later("/settings/manual", "manual.title", Page::Above),
        leadsTo("/settings/ai-recovery-key", "/settings/ai-model"),
        leadsTo("/settings/ai-recovery-restore", "/settings/ai-model"),
        leadsTo("/tour", "/words"),
    };
}
