#pragma once
#include "core/value.h"
#include "features/tour/tour_step.h"

/// A section of the manual with its tour.
struct ManualSection {
    VALUE(ManualSection)
    QML_VALUE_TYPE(manualSection)
    FIELD(QString, id);
    FIELD(QString, icon);
    FIELD(QString, title);
    QList<TourStep> steps;
};

struct ManualGroup {
    VALUE(ManualGroup)
    QML_VALUE_TYPE(manualGroup)
    FIELD(QString, title);
    FIELD(QList<ManualSection>, sections);
};

QList<ManualGroup> manualGroups(const Texts &texts);
