#pragma once
#include "line_box.h"
#include <QImage>
#include <vector>

/// A range of pixels with text.
struct Run {
    int from, to;
    int size() const { return to - from; }
};
using Runs = std::vector<Run>;

/// The rows and columns of an area that have text.
struct Text {
    Runs rows, columns;
};

Text textIn(const QImage &grey, const LineBox &area);
