#pragma once
#include "line_box.h"
#include <QImage>
#include <QString>
#include <vector>

/// Signs at the ends of a row whose shape is simpler to tell than to learn: the recognizer takes ？
/// for 2 or 3, 」 for 1, the icon ▼ of a game for マ or ツ, and ★ before a word for 文.
struct Signs {
    QString before, after;
    QString between;               // 〜 or →, which divide the rest of the row
    std::vector<LineBox> letters;  // its parts
};

Signs signsIn(const QImage &grey, const LineBox &row);

/// Whether the last one of two letters is as small as っ.
bool endsInSmallLetter(const QImage &grey, const LineBox &row);
