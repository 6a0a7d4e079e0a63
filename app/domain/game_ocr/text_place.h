#pragma once
#include "seen_text.h"

/// Whether the texts share a row, or are centred alike, and begin alike. The lines of a game do,
/// also without the speaker's name above them, while a menu has a place of its own.
bool haveSamePlace(const QList<SeenText> &texts);

/// Removes the buttons of a text box, such as SAVE, whose letters are smaller than those of a line,
/// and rows of a menu that the edge of the picture cuts.
void removeButtons(const SeenText &line, SeenText &now);

/// What a menu shows beside the line, or above a part of it. Empty if the text itself has changed.
/// Both images must be grey.
QList<SeenRow> rowsApart(const SeenText &line, const SeenText &now);
