#pragma once
#include "host/picture_reader/picture_reader.h"

/// A key for comparing texts: normalized characters, without the spaces that the recognition
/// inserts.
QString gameTextKey(const QString &text);

/// The main text of a game: joins adjacent pieces of a line, and removes furigana. Columns keep
/// their order.
QList<OcrLine> gameBodyLines(const QList<OcrLine> &lines);
