#pragma once
#include "line_box.h"
#include <QImage>
#include <vector>

/// Cuts emoji out of a row, since they would be read as kanji. What is between them
/// becomes a row of its own. `usual` is the height of most letters: a row with nothing but emoji
/// may be flatter.
std::vector<LineBox> withoutEmoji(const QImage &colours, const LineBox &row, double usual);
