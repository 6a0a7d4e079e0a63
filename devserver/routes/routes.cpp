#include "devserver/routes/routes.h"
#include "devserver/routes/streak.h"
#include "devserver/routes/study.h"

namespace dev {

static void noteRestDaysOfSubscribers(const Call &call) {
    for (const Json &subscriber : call.rows(R"(
             select distinct a.id as me from wordbooks b join subscriptions on wordbookId = b.id
             join accounts a on a.id = subscriberId join settings s on s.userId = a.id
             where b.userId = :me and restJudgedUntil is not )" +
             studyDaySql("now()")))
        noteRestDays(call.with(subscriber));
}

/// Any request of a learner may change what there is to study, and a change of words also what
/// there is for those who study their wordbooks.
static Route judgingPastDays(Route route) {
    const std::string_view path = route.path;
    const bool isChange = route.method != std::string_view("GET") &&
        (path.starts_with("/v1/word") || path == "/v1/account");
    if (!route.open)
        route.handler = [handle = route.handler, isChange](Call &call) {
            noteRestDays(call);
            if (isChange) noteRestDaysOfSubscribers(call);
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
