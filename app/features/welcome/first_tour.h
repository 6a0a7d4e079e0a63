#pragma once
#include "features/tour/tour.h"

/// Shows new learners where the manual is, in their own application. Ends when they navigate
/// elsewhere.
class FirstTour : public QObject {
public:
    void begin(App &app);

private:
    void end() {
        QMetaObject::invokeMethod(this, [this] { tour_.reset(); }, Qt::QueuedConnection);
    }

    std::unique_ptr<Tour> tour_;
};
