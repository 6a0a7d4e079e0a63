#include "manual.h"
#include "core/router.h"
#include "features/tour/demo_tour.h"
#include "l10n/texts.h"

Manual::Manual(App &app) : ViewModel(Ready), app_(app) {
    const auto word = [this] { publish({manualGroups(app_.texts)}); };
    connect(&app.texts, &Texts::changed, this, word);
    word();
}

Manual::~Manual() = default;

void Manual::open(const QString &id) {
    for (const ManualGroup &group : state_.groups) {
        for (const ManualSection &section : group.sections) {
            if (section.id != id || tour_) continue;
            tour_ = std::make_unique<DemoTour>(app_, section.steps);
            connect(
                tour_.get(), &DemoTour::ended, this, [this] { tour_.reset(); },
                Qt::QueuedConnection);
            // What a page creates beside the engine of a tour stops working when that is destroyed.
            connect(&app_.router, &Router::opened, tour_.get(), [this] { tour_.reset(); });
        }
    }
}
