#pragma once
#include "l10n/texts_fwd.h"
#include <QList>
#include <QString>

/// What a tour tells of one thing, and where that is. Without an anchor it is about the whole page.
struct TourStep {
    QString location, anchor, title, body;
    bool operator==(const TourStep &) const = default;
};

/// A step as the tables of tours write it: `name` finds its texts, and without a location it stays
/// on the page.
struct TourLine {
    const char *name;
    const char *location = nullptr;
    const char *anchor = "";
};

/// Words the steps in the language of the moment. Their texts stand together below one path, such
/// as "manual.quiz".
QList<TourStep> tourOf(const Texts &texts, const QString &path, const std::vector<TourLine> &lines);
