/*
 * Connects the features to the rest of the app through two exported functions with C linkage,
 * whose unmangled names can be looked up in a loaded library. One sets up a session by calling the
 * start functions in turn, the other collects the route tables into the caller's table. The
 * functions they use are declared here rather than in headers, so a changed signature must be
 * changed here as well.
 */
#include "native/screen_reader.h"
#include "routes.h"
#include "session.h"

// Route tables of the features, which are loaded after the sign-in.
RouteTable assistantRoutes();
RouteTable assistantSettingsRoutes();
RouteTable basicsRoutes();
RouteTable feedbackHistoryRoutes();
RouteTable gameOcrRoutes();
RouteTable idiomRoutes();
RouteTable listenRoutes();
RouteTable manualRoutes();
RouteTable practiceRoutes();
RouteTable profileRoutes();
RouteTable progressRoutes();
RouteTable quizRoutes();
RouteTable quizSettingsRoutes();
RouteTable scanRoutes();
RouteTable settingsRoutes();
RouteTable surveyRoutes();
RouteTable welcomeRoutes();
RouteTable wordbookRoutes();
RouteTable wordFormRoutes();
RouteTable wordRoutes();

void beginAddingWords(Session &session);
void beginAssistant(Session &session);
void beginGameOcr(Session &session);
void beginMarkingWords(Session &session);
void offerAiSetup(Session &session);
void offerScanRefiner(Session &session);

/// Registers the features in a new session, and starts their background work.
extern "C" Q_DECL_EXPORT void beginFeatures(Session &session) {
    beginAddingWords(session);
    beginAssistant(session);
    beginGameOcr(session);
    beginMarkingWords(session);
    offerAiSetup(session);
    offerScanRefiner(session);
    session.service<ScreenReaderStatus>();  // known before the first question
}

extern "C" Q_DECL_EXPORT void addFeatureRoutes(RouteTable &table) {
    const auto all = {
        assistantRoutes,
        assistantSettingsRoutes,
        basicsRoutes,
        feedbackHistoryRoutes,
        gameOcrRoutes,
        idiomRoutes,
        listenRoutes,
        manualRoutes,
        practiceRoutes,
        profileRoutes,
        progressRoutes,
        quizRoutes,
        quizSettingsRoutes,
        scanRoutes,
        settingsRoutes,
        surveyRoutes,
        welcomeRoutes,
        wordbookRoutes,
        wordFormRoutes,
        wordRoutes,
    };
    // The tables are appended after what the caller's table already holds, in the order of the
    // list. Each one is a temporary that lives until its inner loop ends, so its routes can be
    // moved out.
    for (const auto routes : all)
        for (Route &route : routes()) table.push_back(std::move(route));
}
