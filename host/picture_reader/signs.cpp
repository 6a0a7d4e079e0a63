/*
 * Tells punctuation, brackets, icons and arrows in a row of text by simple measurements of their
 * shape, and gives back the parts of the row that are left to read. The row is drawn as a strip,
 * which is cut into glyphs at its empty columns. Signs are taken from the end first, then from the
 * start, then dots of silence, and what remains is divided at waves and arrows. Two iterators
 * close in on the glyphs not taken yet, so each step depends on those before it. Columns are
 * passed on whole.
 */
#include "signs.h"
#include "line_strip.h"
#include "squares.h"
#include <span>
#include <vector>

namespace {

// Most shape tests are relative to the line, but some have limits in strip pixels, such as the
// least height of an icon, so another height shifts them.
constexpr int stripHeight = 44;

// Half-open: `to` is the first pixel after the run, so a run continues at x if its `to` is x.
struct Run {
    int from, to;
    int size() const { return to - from; }
};

/// The ink between two empty columns of a strip.
class Glyph {
public:
    Glyph(const QImage &strip, Run columns) : columns(columns) {
        for (int y = 0; y < strip.height(); ++y) {
            Run row{0, 0};
            int strokes = 0;
            for (int x = columns.from; x < columns.to; ++x) {
                if (!isDark(strip, x, y)) continue;
                if (row.to == 0) row.from = x;
                // A stroke begins where the pixel to the left wasn't dark. Dark pixels at 12, 13
                // and 17 make two strokes, and the row extends from 12 to 18.
                strokes += row.to != x;
                row.to = x + 1;
            }
            if (!strokes) continue;
            if (parts.empty() || parts.back().to != y) parts.push_back({y, y});
            parts.back().to = y + 1;
            rows.push_back({row.from - columns.from, row.to - columns.from});
            strokesOfRows.push_back(strokes);
        }
    }
    int width() const { return columns.size(); }
    // Counts inked rows only: parts of 10 and 3 rows with 4 empty ones between them give 13. An
    // index into `rows` can therefore be turned into a place in the strip by adding the start of
    // the first part only if there is a single part.
    int height() const { return int(rows.size()); }

    Run columns;
    std::vector<Run> parts;  // between empty rows
    std::vector<Run> rows;   // the extent of each inked row
    std::vector<int> strokesOfRows;
};

// `toRow` is excluded, while `fromRow` has to be an existing row, as it is read even if the range
// is empty.
Run extentOf(const Glyph &glyph, int fromRow, int toRow) {
    Run extent = glyph.rows[size_t(fromRow)];
    for (int y = fromRow; y < toRow; ++y) {
        extent.from = std::min(extent.from, glyph.rows[size_t(y)].from);
        extent.to = std::max(extent.to, glyph.rows[size_t(y)].to);
    }
    return extent;
}

/// ？ and ！ have a dot that stands apart, unlike 2 and 1.
QString markWithDot(const Glyph &glyph, int line) {
    if (glyph.parts.size() != 2) return {};
    const int above = glyph.parts[0].size(), below = glyph.parts[1].size();
    // `rows` leaves out the blank between the parts, so those of the dot follow right after those
    // of the stroke.
    const Run stroke = extentOf(glyph, 0, above), dot = extentOf(glyph, above, above + below);
    const bool isDot = below < 0.3 * line && dot.size() < 1.6 * below && below < 1.6 * dot.size();
    const double apart = (stroke.from + stroke.to - dot.from - dot.to) / 2.0;
    if (!isDot || above < 0.4 * line || std::abs(apart) > 0.3 * stroke.size() + 1) return {};
    if (stroke.size() > 0.8 * line) return {};
    // Widths between the two limits are left undecided. Above a dot of 5, a stroke of 9 is a
    // question mark, one of 7 an exclamation mark, and one of 8 neither.
    return stroke.size() > 1.7 * dot.size() ? "?" : stroke.size() < 1.5 * dot.size() ? "!" : "";
}

/// 」 has a thin stem on the right and a wide foot, and 「 is the same upside down.
QString bracket(const Glyph &glyph, int line, bool opening) {
    const int width = glyph.width(), height = glyph.height();
    if (glyph.parts.size() != 1 || height < 0.5 * line || width > 0.6 * height ||
        width < 0.25 * height)
        return {};
    int stem = 0, foot = 0, hollow = 0;
    for (int i = 0; i < height; ++i) {
        // An opening bracket is walked from the bottom up and has its sides swapped, so that both
        // kinds are measured from the end of the stem to the foot.
        const auto at = size_t(opening ? height - 1 - i : i);
        const Run row = glyph.rows[at];
        const int free = opening ? width - row.to : row.from,
                  beside = opening ? row.from : width - row.to;
        const bool isStem = free >= 0.35 * width && beside <= 0.2 * width + 1;
        // In a glyph of 10 by 24, the first 17 rows must leave at least 4 columns free on the open
        // side and at most 3 on the other.
        if (i < 0.7 * height && !isStem) return {};
        stem += isStem;
        hollow += isStem && glyph.strokesOfRows[at] == 2;
        foot += row.size() >= 0.85 * width;
    }
    if (foot == 0) return {};
    // Two strokes in most rows of the stem are its outline, which makes the bracket a double one.
    const bool isDouble = hollow > 0.6 * stem;
    return opening ? (isDouble ? "『" : "「") : (isDouble ? "』" : "」");
}

/// 。 is a small ring at the bottom of the line. The recognizer takes it for o behind ……
bool isFullStop(const Glyph &glyph, int line) {
    const int width = glyph.width(), height = glyph.height();
    if (glyph.parts.size() != 1 || height < 0.15 * line || height > 0.4 * line ||
        std::abs(width - height) > 0.2 * height + 1)
        return false;
    // Its centre has to be more than 60% down the line, for example 24 pixels in a line of 40.
    const bool isLow = glyph.parts[0].from + height / 2 > stripBorder + 0.6 * line;
    // The hole shows as two strokes in the middle row, while the first and last rows close the
    // ring with one.
    return isLow && glyph.strokesOfRows[size_t(height) / 2] == 2 &&
        glyph.strokesOfRows.front() == 1 && glyph.strokesOfRows.back() == 1;
}

/// 〜 begins and ends between its crest and its trough. The recognizer takes it for て.
bool isWave(const QImage &strip, const Glyph &glyph, int line) {
    const int width = glyph.width(), height = glyph.height();
    if (glyph.parts.size() != 1 || width < 0.5 * line || width < 2.5 * height) return false;
    const auto middleAt = [&](double part) {  // from 0 at the top to 1
        const int x = glyph.columns.from + int(part * (width - 1));
        double ink = 0, middle = 0;
        for (int y = 0; y < height; ++y) {
            if (!isDark(strip, x, glyph.parts[0].from + y)) continue;
            ++ink;
            middle += (y + 0.5) / height;
        }
        // The average height of the ink in that column; the maximum avoids a division by zero if
        // there is none.
        return middle / std::max(ink, 1.0);
    };
    const double crest = middleAt(0.25), trough = middleAt(0.75);
    // Average heights of 0.5, 0.25, 0.75 and 0.5 from left to right pass, while a straight dash
    // fails, as it has no crest.
    return crest < 0.4 && trough > 0.6 && middleAt(0) > crest + 0.1 && middleAt(1) < trough - 0.1;
}

/// The ink of a glyph in one column, from its top to its bottom.
Run extentOfColumn(const QImage &strip, int x) {
    Run extent{0, 0};
    for (int y = 0; y < strip.height(); ++y) {
        if (!isDark(strip, x, y)) continue;
        if (extent.to == 0) extent.from = y;
        extent.to = y + 1;
    }
    return extent;
}

/// An arrow such as → or ⇔ has a thin middle and, at one end or both, a head that ends in a tip.
/// Its upper half is like the lower one.
bool isArrow(const QImage &strip, const Glyph &glyph, int line) {
    const int width = glyph.width(), height = glyph.height();
    if (width < 0.4 * line || height < 0.25 * line || height > 0.8 * line) return false;
    const double middle = (glyph.parts.front().from + glyph.parts.back().to) / 2.0;
    int highest = 0, head = 0;
    for (int x = glyph.columns.from; x < glyph.columns.to; ++x) {
        const Run ink = extentOfColumn(strip, x);
        // Every column must be centred on the same height, within 4.2 pixels for a line of 40. One
        // that leans to a side is enough to rule out an arrow.
        if (std::abs((ink.from + ink.to) / 2.0 - middle) > 0.08 * line + 1) return false;
        if (ink.size() > highest) {
            highest = ink.size();
            head = x;
        }
    }
    const auto sizeAt = [&](double part) {
        return extentOfColumn(strip, glyph.columns.from + int(part * (width - 1))).size();
    };
    const double place = double(head - glyph.columns.from) / width;
    // The tallest column is the back of the head. It lies inside the glyph because the tip extends
    // beyond it, and both ends have to be low.
    return place > 0.05 && place < 0.95 && sizeAt(0.5) < 0.65 * height &&
        sizeAt(0) < 0.5 * height && sizeAt(1) < 0.5 * height;
}

/// ★ or ☆, which marks a row: its middle is filled or empty, where the strokes of 文 or 大 meet,
/// and narrower than its legs, unlike 古.
bool isStar(const QImage &strip, const Glyph &glyph, int line) {
    const int width = glyph.width(), height = glyph.height();
    if (glyph.parts.size() != 1 || height < 0.5 * line || width < 0.85 * height ||
        width > 1.3 * height)
        return false;
    // Measured from the top: a narrow tip, arms that span nearly the whole width, a waist, and
    // legs that are wider than the waist.
    const Run top = extentOf(glyph, 0, height / 8), arms = extentOf(glyph, height / 4, height / 2),
              waist = glyph.rows[size_t(0.62 * height)],
              legs = extentOf(glyph, 7 * height / 8, height);
    if (top.size() > 0.3 * width || arms.size() < 0.95 * width || legs.size() > 0.9 * width ||
        legs.size() < 0.5 * width || waist.size() > 0.85 * legs.size() ||
        glyph.strokesOfRows.back() > 2)
        return false;
    const auto isCentred = [&](Run row) {
        // This is twice the distance between the centres, so a row may be off by less than an
        // eighth of the width.
        return std::abs(row.from + row.to - width) < 0.25 * width;
    };
    if (std::ranges::count_if(glyph.rows, isCentred) < 0.85 * height) return false;
    const int x = glyph.columns.from + width / 2, y = glyph.parts[0].from + int(0.52 * height),
              rim = std::max(2, line / 12);
    // The share of dark pixels in a square around the middle. For a line of 40 it has 49 pixels,
    // of which at most 4 or at least 45 may be dark.
    double dark = 0;
    for (int dy = -rim; dy <= rim; ++dy)
        for (int dx = -rim; dx <= rim; ++dx) dark += isDark(strip, x + dx, y + dy);
    dark /= (2 * rim + 1) * (2 * rim + 1);
    return dark < 0.1 || dark > 0.9;
}

/// ▼ or ▽, which blinks while a game waits. Its tip may be cut off.
bool isIcon(const Glyph &glyph) {
    const int width = glyph.width(), height = glyph.height();
    if (glyph.parts.size() != 1 || height < 8 || width < 0.8 * height || width > 2 * height)
        return false;
    const Run middle = glyph.rows[size_t(height / 2)];
    // The slope is how far each side moves in per row. At a width of 20, a height of 16 and a
    // middle row of 10, it is 0.625, so row 8 should begin at 5, give or take 2.6.
    const double slope = (width - middle.size()) / 2.0 / (height / 2), most = 0.08 * width + 1;
    if (middle.size() < 0.3 * width || middle.size() > 0.7 * width) return false;
    // Taking three rows relies on the least height checked above. One of them has to be a single
    // stroke, the upper edge.
    const auto top = std::span(glyph.strokesOfRows).first(3);
    if (std::ranges::count(top, 1) == 0) return false;  // V
    // The lowest fifth isn't compared, so a missing tip does no harm.
    for (int y = height / 10; y < 0.8 * height; ++y) {
        const Run row = glyph.rows[size_t(y)];
        if (std::abs(row.from - slope * y) > most || std::abs(width - row.to - slope * y) > most)
            return false;
    }
    return true;
}

bool isDot(const Glyph &glyph, int line) {
    const int width = glyph.width(), height = glyph.height();
    return height < 0.25 * line && width < 2 * height && height < 2 * width;
}

std::vector<Run> glyphsIn(const QImage &strip) {
    std::vector<Run> runs;
    for (int x = 0; x < strip.width(); ++x) {
        bool isInked = false;
        for (int y = 0; y < strip.height() && !isInked; ++y) isInked = isDark(strip, x, y);
        if (!isInked) continue;
        // A letter with an empty column inside, such as い, becomes several glyphs, and letters
        // that touch become one.
        if (runs.empty() || runs.back().to != x) runs.push_back({x, x});
        runs.back().to = x + 1;
    }
    return runs;
}

/// The end of the row may divide an icon, whose part looks like a letter.
void cutOffDividedIcon(const QImage &grey, LineBox &row) {
    // Looks one row height beyond the end, to see the whole of a glyph that the end cuts through.
    const LineBox longer = row.part(0, row.length + row.height);
    const QImage strip = drawStrip(grey, longer, stripHeight);
    const double scale = longer.length / (strip.width() - 2 * stripBorder);
    for (const Run glyph : glyphsIn(strip)) {
        const double from = (glyph.from - stripBorder) * scale,
                     to = (glyph.to - stripBorder) * scale;
        if (from < row.length && to > row.length && isIcon(Glyph(strip, glyph))) {
            // Ends the row one strip pixel before the icon. At a scale of 0.5, an icon from 190 to
            // 205 in a row of 200 shortens it to 189.5.
            row = row.part(0, std::max(0.0, from - scale));
            return;
        }
    }
}

/// The signs of a row are taken from its glyphs, first at the ends.
class SignedRow {
public:
    SignedRow(const QImage &grey, const LineBox &row) : row_(row) {
        draw(grey);
        // Without ink at the right end, nothing can be divided there, and the second drawing is
        // spared.
        if (glyphs_.empty() || glyphs_.back().to < strip_.width() - stripBorder) return;
        cutOffDividedIcon(grey, row_);
        // The row may be shorter now, so the strip, the glyphs and the iterators have to be
        // renewed together.
        draw(grey);
    }

    Signs signs() {
        takeEnd();
        takeStart();
        takeSilence();
        const QString all = signs_.before + signs_.after;
        // A lone glyph that looks like a sign is too little evidence, so the row is kept whole and
        // the sign dropped, except for a question mark.
        if (glyphs_.size() == 1 && !all.isEmpty() && all != "?")
            return {.letters = {row_}};  // or an edge in the scenery
        // If everything was taken, `letters` stays empty.
        if (first_ != last_) divideLetters();
        return signs_;
    }

private:
    void draw(const QImage &grey) {
        strip_ = drawStrip(grey, row_, stripHeight);
        line_ = strip_.height() - 2 * stripBorder;
        glyphs_ = glyphsIn(strip_);
        first_ = glyphs_.begin();
        last_ = glyphs_.end();
    }

    bool isInSilence(Run columns) const { return isDot(Glyph(strip_, columns), line_); }

    QString signAtEnd(const Glyph &glyph) const {
        if (isWave(strip_, glyph, line_)) return "〜";
        // Only behind a dot of silence is a ring taken as a full stop; elsewhere it stays with the
        // letters.
        if (last_ - first_ > 1 && isInSilence(last_[-2]) && isFullStop(glyph, line_)) return "。";
        const QString mark = markWithDot(glyph, line_);
        return mark.isEmpty() ? bracket(glyph, line_, false) : mark;
    }

    void takeEnd() {
        for (; first_ != last_; --last_) {
            const Glyph glyph(strip_, last_[-1]);
            // An icon is dropped without a trace, but only as long as no sign has been taken
            // behind it.
            if (signs_.after.isEmpty() && isIcon(glyph)) continue;
            const QString sign = signAtEnd(glyph);
            if (sign.isEmpty()) return;
            // The walk goes backwards, so each sign is put before the earlier ones: 」 and then ?
            // give ?」.
            signs_.after.prepend(sign);
        }
    }

    void takeStart() {
        for (; first_ != last_; ++first_) {
            const Glyph glyph(strip_, *first_);
            // A star is skipped and not recorded in the signs.
            if (isStar(strip_, glyph, line_)) continue;
            const QString sign = isWave(strip_, glyph, line_) ? "〜" : bracket(glyph, line_, true);
            if (sign.isEmpty()) return;
            signs_.before += sign;
        }
    }

    void takeSilence() {
        const auto end =
            std::find_if_not(first_, last_, [this](Run columns) { return isInSilence(columns); });
        // A row of nothing but dots is left to be read as letters. With a full stop behind them,
        // which takeEnd has already removed, the dots are taken.
        const bool isAll = first_ == glyphs_.begin() && end == glyphs_.end();
        if (end - first_ < 3 || isAll) return;
        // Three dots make one …, and a remainder is dropped: seven give two.
        signs_.before += QString((end - first_) / 3, u'…');
        first_ = end;
    }

    /// The place in the row between two glyphs.
    double between(Run a, Run b) const {
        // Turns pixels of the strip, without its border, into lengths along the row.
        const double scale = row_.length / (strip_.width() - 2 * stripBorder);
        return ((a.to + b.from) / 2.0 - stripBorder) * scale;
    }

    void divideLetters() {
        double from = first_ == glyphs_.begin() ? 0 : between(first_[-1], *first_);
        // The first and last glyphs are left out, so a divider has a neighbour on both sides, and
        // the accesses before and behind it are valid. The caller has to make sure that at least
        // one glyph is left.
        for (auto glyph = first_ + 1; glyph < last_ - 1; ++glyph) {
            const Glyph sign(strip_, *glyph);
            const QString mark = isWave(strip_, sign, line_) ? "〜"
                : isArrow(strip_, sign, line_)               ? "→"
                                                             : "";
            if (mark.isEmpty()) continue;
            // Each divider adds one sign and the part before it, and the last part follows after
            // the loop. So `letters` has one more entry than `between` has signs.
            signs_.between += mark;
            signs_.letters.push_back(row_.part(from, between(glyph[-1], *glyph)));
            from = between(*glyph, glyph[1]);
        }
        // If signs were taken at the end, the last part stops halfway to the first of them.
        const double to = last_ == glyphs_.end() ? row_.length : between(last_[-1], *last_);
        signs_.letters.push_back(row_.part(from, to));
    }

    LineBox row_;
    QImage strip_;
    int line_ = 0;  // its height
    std::vector<Run> glyphs_;
    // They point into `glyphs_`, so a copy of this object would still refer to the glyphs of the
    // original.
    std::vector<Run>::iterator first_, last_;  // those that aren't taken yet
    Signs signs_;
};

}  // namespace

Signs signsIn(const QImage &grey, const LineBox &row) {
    return row.column ? Signs{.letters = {row}} : SignedRow(grey, row).signs();
}

bool endsInSmallLetter(const QImage &grey, const LineBox &row) {
    const QImage strip = drawStrip(grey, row, stripHeight);
    std::vector<Run> letters = glyphsIn(strip);
    // At a strip height of 44, glyphs of up to 17 pixels are dropped. Two have to remain, of which
    // the last may be at most 35 wide.
    std::erase_if(letters, [](Run glyph) { return glyph.size() < 0.4 * stripHeight; });  // 。
    return letters.size() == 2 && letters.back().size() < 0.8 * stripHeight;
}
