#pragma once
#include "line_box.h"
#include <QImage>
#include <vector>

/// Shrinks the box to the text without furigana. The image must be greyscale.
void fitToText(const QImage &picture, LineBox &line);

/// Extracts a line from a greyscale image as horizontal black text on white.
QImage drawStrip(const QImage &picture, LineBox line, int height);

/// For text on complex backgrounds, such as outlined letters on a photo: each image contains only
/// one of the most common colours.
std::vector<QImage> drawColours(const QImage &picture, LineBox line);
