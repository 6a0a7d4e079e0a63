#pragma once
#include "app/core/sentence_readings.h"
#include "devserver/text/morphemes.h"

namespace dev {

/// Corrects the morphemes by those around them, and by what the sentence tells.
void readInContext(std::vector<Morpheme> &morphemes, const QMap<qsizetype, SentenceReading> &said);

}  // namespace dev
