#include "first_tour.h"
#include "app.h"
#include "core/router.h"

void FirstTour::begin() {
    app_.router.go("/words");
    const QString goal = app_.router.location();  // the link of a browser extension may have waited through the welcome
    tour_ = std::make_unique<Tour>(*qmlEngine(app_.view()), app_, tourOf(app_.texts, "onboarding.tour", {
        {"s1", "/words", "nav.settings"},
        {"s2", "/settings", "settings.manual"},
        {"s3", "/settings/manual", "manual.word-detail"},
    }));
    connect(tour_.get(), &Tour::ended, this, [this, goal] { app_.router.go(goal); end(); });
    connect(&app_.router, &Router::changed, tour_.get(), [this] { if (app_.router.location() != tour_->location()) end(); });
}
