#pragma once
#include "seen_text.h"

/// What has happened to the letters of a text. The images tell: recognition errors would make
/// another text of the same one.
struct LetterChanges {
    int lost = 0;             // letters that have been replaced or removed, except a few on a page
    bool isEndLost = false;   // only the last one, or two of many
    bool isEndEmpty = false;  // nothing stands there now
    int added = 0;            // letters that are new at the end of the text
    QPointF begin;            // of those
    QPoint moved;             // how far the text has scrolled
};

/// The image for the functions below. Much faster than the conversion by Qt.
QImage greyOf(const QImage &picture);

/// Both images must be grey.
LetterChanges changesBetween(const SeenText &before, const SeenText &now);

/// Whether letters that are read otherwise look otherwise, too, though a picture moves behind them.
/// Both images must be grey.
bool hasOtherLetters(const SeenText &before, const SeenText &now);

/// Whether the letters had less than their full colour before: the text was fading in. Both images
/// must be grey.
bool wasFaint(const SeenText &before, const QImage &now);

/// Whether a few marks, such as dots, stand where the text began, on the same ground. They are too
/// small to be recognized, unlike the scenery behind a text box that is hidden. Both images must be
/// grey.
bool hasMarks(const SeenText &before, const QImage &now);

/// The rows that stood there before others appeared above them, such as the buttons of a text box.
/// Both images must be grey.
QList<SeenRow> rowsBelowNew(const QImage &before, const SeenText &now);

/// How much of the row stands unchanged in the other image, from 0 to 1. Both images must be grey.
double partThere(const SeenRow &row, const QImage &in, const QImage &now);

/// Whether the text is on its way to the place of the next row. Both images must be grey.
bool isGliding(const SeenText &before, const QImage &now);
