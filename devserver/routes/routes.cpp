#include "devserver/routes/routes.h"
#include "devserver/routes/study.h"

namespace dev {

/// Any request of a learner may change what there is to study.
static Route judgingPastDays(Route route) {
    if (!route.open)
        route.handler = [handle = route.handler](Call &call) {
            noteRestDays(call);
            return handle(call);
        };
    return route;
}

// Fixed paths such as /v1/wordbooks/shared must precede /v1/wordbooks/{id}.
std::vector<std::vector<Route>> allRoutes() {
    std::vector<std::vector<Route>> areas = {sessionRoutes(), accountRoutes(), mailRoutes(),
        profileRoutes(), socialRoutes(), extensionRoutes(), wordRoutes(), exampleRoutes(),
        sharingRoutes(), wordbookRoutes(), quizRoutes(), reviewRoutes(), statisticsRoutes(),
        achievementRoutes(), settingsRoutes(), dictionaryRoutes(), kanjiRoutes(), libraryRoutes(),
        reportRoutes(), surveyRoutes(), deviceRoutes(), archiveRoutes(), assistantRoutes(),
        providerRoutes(), commonsRoutes(), voiceRoutes(), controlRoutes()};
    for (auto &area : areas) std::ranges::transform(area, area.begin(), judgingPastDays);
    return areas;
}

}  // namespace dev
