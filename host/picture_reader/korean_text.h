#pragma once
#include "line_box.h"
#include "picture_reader.h"
#include <vector>

/// A row, read as Korean. Places and widths are parts of its length.
struct KoreanText {
    struct Letter {
        double place, blank;  // the blank before it: its middle and its width
        double korean;        // from -1 to 1; more than 0 if it is likely to be Korean
        bool opensBracket, isBehindBracket;
    };
    QString text;  // empty without Hangul
    double confidence = 0;
    std::vector<Letter> letters = {};
};

/// A word and its Korean meaning in the same row.
struct BilingualRow {
    LineBox japanese, korean;
    bool isKoreanFirst;
};

/// Where the languages of a row may change, the likeliest place first. `texts` are what it was read
/// as.
std::vector<BilingualRow> separateLanguages(
    const LineBox &row, const std::vector<KoreanText> &texts);

/// Gives Korean lines their text. The Japanese model takes Hangul for kanji.
void replaceKorean(std::vector<OcrLine> &lines, const std::vector<KoreanText> &korean);
