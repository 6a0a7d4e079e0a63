#pragma once
#include "host/picture_reader/picture_reader.h"

/// The main text of a game: joins adjacent pieces of a line, and removes furigana. Columns keep
/// their order.
QList<OcrLine> gameBodyLines(const QList<OcrLine> &lines);
