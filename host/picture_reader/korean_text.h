#pragma once
#include "line_box.h"
#include "picture_reader.h"
#include <vector>

/// A row, read as Korean. Places and widths are parts of its length.
struct KoreanText {
    struct Word {
        double place, blank;  // the blank before it: its middle and its width
        double korean;        // more than 0 if it is likely to be Korean
    };
    QString text;  // empty without Hangul
    double confidence = 0;
    std::vector<Word> words = {};
};

/// A word and its Korean meaning in the same row.
struct BilingualRow {
    LineBox japanese, korean;
    bool isKoreanFirst;
};

std::optional<BilingualRow> separateLanguages(const LineBox &row, const KoreanText &text);

/// Gives Korean lines their text. The Japanese model takes Hangul for kanji.
void replaceKorean(std::vector<OcrLine> &lines, const std::vector<KoreanText> &korean);
