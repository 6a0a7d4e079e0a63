#pragma once
#include "l10n/texts.h"
#include <QList>
#include <QString>

/// A step of a tour. Without an anchor it is about the whole page.
struct TourStep {
    QString location, anchor, title, body;
    bool operator==(const TourStep &) const = default;
};

/// A step in the tables of tours. `name` is the key of its texts. Without a location it stays on
/// the current page.
struct TourLine {
    const char *name;
    const char *location = nullptr;
    const char *anchor = "";
};

/// Creates the steps with texts in the current language. `path` is the common key prefix, such as
/// "manual.quiz".
QList<TourStep> tourOf(const Texts &texts, const QString &path, const std::vector<TourLine> &lines);
