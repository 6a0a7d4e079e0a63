#pragma once
#include "furigana.h"
#include "listed_forms.h"

// Rows of a list may have no blank between a word and its reading, since text recognition removes
// it: いま今 now, 開くあく to open.

/// What to look up for these.
QStringList wordsJoinedWithReadings(const QStringList &lines);

/// Takes the readings out of the lines, if the dictionary has the words with them.
Furigana withoutJoinedReadings(Furigana furigana, const EntriesByItem &entries);
