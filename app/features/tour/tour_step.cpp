#include "tour_step.h"
#include "l10n/texts.h"

/// Korean quotes are as wide as a syllable: before a space they seem to leave two.
static QString narrow(QString text) { return text.replace(u'「', u'｢').replace(u'」', u'｣'); }

QList<TourStep> tourOf(const Texts &texts, const QString &path, const std::vector<TourLine> &lines) {
    QList<TourStep> steps;
    QString location;
    for (const TourLine &line : lines) {
        if (line.location) location = line.location;
        const QString name = path + "." + line.name;
        steps += TourStep{location, line.anchor, narrow(texts.at(name + "Title").value()), narrow(texts.at(name + "Body").value())};
    }
    return steps;
}
