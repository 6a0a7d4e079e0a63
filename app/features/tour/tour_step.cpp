/*
 * Turns table lines into steps. A line without a location takes the previous one, and "s1" under
 * "onboarding.tour" reads "onboarding.tour.s1Title" and "onboarding.tour.s1Body".
 */
#include "tour_step.h"
#include "l10n/texts.h"

QList<TourStep> tourOf(
    const Texts &texts, const QString &path, const std::vector<TourLine> &lines) {
    QList<TourStep> steps;
    QString location;
    for (const TourLine &line : lines) {
        if (line.location) location = line.location;
        const QString name = path + "." + line.name;
        steps += TourStep{.location = location,
            .anchor = line.anchor,
            .title = texts.at(name + "Title").value(),
            .body = texts.at(name + "Body").value()};
    }
    return steps;
}
