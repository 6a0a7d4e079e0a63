#pragma once
#include <QRect>
#include <QString>

/// Tells where an area lies among the screens: as long as it stays the same, so does the area.
/// Empty where no screen holds all of it.
QString displaySignature(const QRect &area);
/// The area in the pixels of the system.
QRect pixelsOf(const QRect &area);
/// Whether its picture is small enough to be read.
bool isWithinPixelBudget(const QRect &area);
