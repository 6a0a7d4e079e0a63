#pragma once
#include "line_box.h"
#include <QImage>

/// Lengthens a row to the letters and signs at its ends that its box divides or leaves out, such as
/// 一, 「 and 。
LineBox withWholeLetters(const QImage &grey, const LineBox &row);
