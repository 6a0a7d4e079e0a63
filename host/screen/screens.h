#pragma once
#include <QRect>
#include <QString>

/// Identifies the screen layout and the position of the area in it. Empty if the area isn't on a
/// single screen.
QString displaySignature(const QRect &area);
/// Converts an area to physical pixels.
QRect pixelsOf(const QRect &area);
/// Whether the area is small enough for the recognition.
bool isWithinPixelBudget(const QRect &pixels);
