#pragma once
#include "line_box.h"
#include <QImage>
#include <vector>

/// Cuts emoji out of a row, since they would be read as kanji. What is between them
/// becomes a row of its own. `usual` is the height of most letters: a row with nothing but emoji
/// may be flatter.
std::vector<LineBox> withoutEmoji(const QImage &colours, const LineBox &row, double usual);

/// Whether the text of a row goes on in another one behind an emoji.
bool hasEmojiBetween(const QImage &colours, const QRectF &row, const QRectF &next);
