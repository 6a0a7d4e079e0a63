#pragma once
#include "line_box.h"
#include <QImage>

/// Lets the box hold the letters closely. Small readings beside them are left out. The picture is grey.
void fitToText(const QImage &picture, LineBox &line);

/// Cuts the line out of a grey picture, so that the text runs to the right, dark on white.
QImage drawStrip(const QImage &picture, LineBox line);
