/*
 * Leads from the words to the manual in the learner's own App. Completing it returns to the goal,
 * while navigating elsewhere only ends it. Both use end(), which deletes the Tour later, as its
 * signal may still be running.
 */
#include "first_tour.h"
#include "app.h"
#include "core/router.h"

void FirstTour::begin(App &app) {
    app.router.go("/words");
    // may be a deep link that was opened before the welcome
    const QString goal = app.router.location();
    tour_ = std::make_unique<Tour>(*qmlEngine(app.view()), app,
        tourOf(app.texts, "onboarding.tour",
            {
                {"s1", "/words", "nav.settings"},
                {"s2", "/settings", "settings.manual"},
                {"s3", "/settings/manual", "manual.word-detail"},
            }));
    connect(tour_.get(), &Tour::ended, this, [this, &app, goal] {
        app.router.go(goal);
        end();
    });
    connect(&app.router, &Router::changed, tour_.get(), [this, &app] {
        if (app.router.location() != tour_->location()) end();
    });
}
