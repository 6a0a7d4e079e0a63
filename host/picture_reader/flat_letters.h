#pragma once
#include "line_box.h"
#include <QImage>

/// Lengthens a row that begins with 一, which the box of a short text may leave out.
LineBox withFlatLetterBefore(const QImage &grey, const LineBox &row);
