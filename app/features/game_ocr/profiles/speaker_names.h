#pragma once
#include "capture_profile.h"

/// Whether a name in the first region is that of who speaks in the second: it is flat, and right
/// above, or narrow and beside or below, unlike a place in the corner, or a menu.
bool isNameOf(const CaptureRegion &name, const CaptureRegion &line);

/// From top to bottom, whichever was drawn first, but a speaker's name comes before the line.
QList<CaptureRegion> inReadingOrder(const QList<CaptureRegion> &regions);

/// Whether this may be somebody's name, unlike a sentence, a menu, the time or a score.
bool mayBeName(QString text);
