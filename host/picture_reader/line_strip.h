#pragma once
#include "line_box.h"
#include <QImage>
#include <vector>

/// Lets the box hold the letters closely. Small readings beside them are left out. The picture is
/// grey.
void fitToText(const QImage &picture, LineBox &line);

/// Cuts the line out of a grey picture, so that the text runs to the right, dark on white.
QImage drawStrip(const QImage &picture, LineBox line, int height);

/// The same for text on anything, such as outlined letters on a photo: each strip shows only what
/// has one of the commonest colours.
std::vector<QImage> drawColours(const QImage &picture, LineBox line);
