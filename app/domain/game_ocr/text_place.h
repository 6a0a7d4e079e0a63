#pragma once
#include "seen_text.h"

/// Whether the text begins where the other one does, or is centred like it. The lines of a text box
/// do, while a menu has a place of its own.
bool hasSamePlace(const SeenText &a, const SeenText &b);

/// What a menu shows beside the line, or above a part of it. Empty if the text itself has changed.
/// Both images must be grey.
QList<SeenRow> rowsApart(const SeenText &line, const SeenText &now);
