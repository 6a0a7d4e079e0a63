#include "devserver/routes/routes.h"

namespace dev {

// Fixed paths such as /v1/wordbooks/shared must precede /v1/wordbooks/{id}.
std::vector<std::vector<Route>> allRoutes() {
    return {sessionRoutes(), accountRoutes(), mailRoutes(), profileRoutes(), socialRoutes(),
        extensionRoutes(), wordRoutes(), exampleRoutes(), sharingRoutes(), wordbookRoutes(),
        quizRoutes(), reviewRoutes(), statisticsRoutes(), achievementRoutes(), settingsRoutes(),
        dictionaryRoutes(), kanjiRoutes(), libraryRoutes(), reportRoutes(), surveyRoutes(),
        deviceRoutes(), archiveRoutes(), assistantRoutes(), providerRoutes(), commonsRoutes(),
        voiceRoutes(), controlRoutes()};
}

}  // namespace dev
