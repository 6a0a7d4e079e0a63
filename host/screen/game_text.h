#pragma once
#include "host/picture_reader/picture_reader.h"

/// The text of a game as it is compared: the same letters in one form, without the blanks that a
/// reader puts between Japanese ones.
QString gameTextKey(const QString &text);

/// The lines that a game's text consists of. Pieces that stand beside each other become one line,
/// and small kana above kanji, which only tell how they are read, are left out. Columns keep their
/// order.
QList<OcrLine> gameBodyLines(const QList<OcrLine> &lines);
