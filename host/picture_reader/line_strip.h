#pragma once
#include "line_box.h"
#include <QImage>
#include <vector>

/// Shrinks the box to the text without furigana. The image must be greyscale.
void fitToText(const QImage &picture, LineBox &line);

/// Separates the lines in a box, without furigana between them. `letter` is the usual height of a
/// line. Large letters stay whole. The result must be fitted to the text.
std::vector<LineBox> separateLines(const QImage &picture, const LineBox &box, double letter);

constexpr int stripBorder = 8;

/// Extracts a line from a greyscale image as horizontal black text on white.
QImage drawStrip(const QImage &picture, LineBox line, int height);

using Colour = std::array<float, 3>;

float difference(const Colour &a, const Colour &b);
/// The average of the largest cluster of similar colours.
Colour commonest(const std::vector<Colour> &colours);
/// The colours of a line that is drawn with this height, row by row.
std::vector<Colour> coloursOf(const QImage &picture, const LineBox &line, int height);

/// For text on complex backgrounds, such as outlined letters on a photo: each image contains only
/// one of the most common colours.
std::vector<QImage> drawColours(const QImage &picture, LineBox line);
