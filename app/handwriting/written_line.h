#pragma once
#include "character_shape.h"
#include "handwriting/handwriting_recognizer.h"

/// The strokes of a word in their written order, with the possible boundaries between characters.
class WrittenLine {
public:
    /// Written from left to right, or downwards.
    explicit WrittenLine(const QList<InkStroke> &ink, bool downwards = false);
    size_t size() const { return strokes_.size(); }
    /// Whether a character may begin with this stroke, because it hardly overlaps the previous ones
    /// in the direction of writing.
    bool canSplitBefore(size_t at) const;
    bool canBeOneCharacter(size_t from, size_t to) const;
    /// Whether a line from left to right is higher than wide.
    bool isHigh() const { return across_.length() > along(0, size()).length(); }
    CharacterShape character(size_t from, size_t to) const {
        return CharacterShape(std::span(strokes_).subspan(from, to - from));
    }

private:
    struct Span {
        double from = 1e9, to = -1e9;
        void add(Span more) { from = std::min(from, more.from), to = std::max(to, more.to); }
        double length() const { return to - from; }
    };
    Span along(size_t from, size_t to) const;
    std::vector<StrokeLine> strokes_;
    std::vector<Span> spans_;  // of the strokes, in the direction of writing
    Span across_;
    double letter_ = 0;  // size of a character
};
