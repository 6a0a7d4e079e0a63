#pragma once
#include "domain/assistant/reading_annotations.h"

/// Readings that a word only has in its sentence: 3本 さんぼん, 4月1日 ついたち, 8日（木） もく.
/// Empty where even the sentence doesn't tell, as for 辛い. Of two for the same place, the last one
/// applies.
QList<ChatReading> sentenceReadings(const QString &text);
