/*
 * Judges from boxes and pictures whether recognized rows belong to a game's line or to something
 * beside it, such as a menu. Distances are measured in letter sizes, so they hold for small and
 * large print, and columns use the same code with the axes swapped. The last function ties the
 * helpers together: it compares both pictures, splits off what was read as one row with the line,
 * and gives up once a new row is aligned with the old text. Texts compared by place must each have
 * a row, since the first one is read unchecked.
 */
#include "text_place.h"
#include "core/japanese.h"
#include "letter_changes.h"
#include "letter_distance.h"
#include <QRegularExpression>
#include <algorithm>

// The shorter side stands for the letter size, since a row is one letter thick in either
// direction.
static double letterOf(const QRectF &row) { return std::min(row.width(), row.height()); }

/// The middle of a row, in the direction in which rows follow each other.
static double placeOf(const SeenRow &row) {
    return row.isColumn ? row.box.center().x() : row.box.center().y();
}

bool haveSamePlace(const QList<SeenText> &texts) {
    double letter = 0;
    QList<double> middle, begin, centre;
    for (const SeenText &text : texts) {
        QRectF all;
        for (const SeenRow &row : text.rows) {
            all |= row.box;
            letter = std::max(letter, letterOf(row.box));
        }
        const bool isColumn = text.rows.first().isColumn;
        // The middle between the first and last row stays put when centred text gains or loses
        // rows.
        middle += (placeOf(text.rows.first()) + placeOf(text.rows.last())) / 2;
        begin += isColumn ? all.top() : all.left();
        centre += isColumn ? all.center().y() : all.center().x();
    }
    // With letters of 40 pixels, middles must be less than 12 apart, beginnings 52 and centres 28.
    const double near = 0.3 * letter, indented = 1.3 * letter, centred = 0.7 * letter;
    const auto isShared = [](const QList<double> &places, double most) {
        const auto [first, last] = std::ranges::minmax(places);
        return last - first < most;
    };
    const auto isInEach = [&](const SeenRow &row) {
        return std::ranges::all_of(texts, [&](const SeenText &text) {
            return std::ranges::any_of(text.rows, [&](const SeenRow &other) {
                return std::abs(placeOf(other) - placeOf(row)) < near;
            });
        });
    };
    // A name above the line shifts the middle, so one row of the first text that is found at the
    // same height in each text is enough.
    return (isShared(middle, near) || std::ranges::any_of(texts.first().rows, isInEach)) &&
        (isShared(begin, indented) || isShared(centre, centred));
}

void removeButtons(const SeenText &line, SeenText &now) {
    static const QRegularExpression button("^[A-Z][A-Za-z. ]{2,}$");
    // Stays 0 if neither text has Japanese letters; then no row counts as smaller, and nothing is
    // removed.
    double letter = 0;
    for (const SeenRow &row : line.rows + now.rows)
        if (std::ranges::any_of(row.text, isJapanese)) letter = std::max(letter, letterOf(row.box));
    const auto isCut = [&](const SeenRow &row) {
        // A row counts as cut within an eighth of a letter of the edge, but only across its
        // reading direction.
        const double edge = letter / 8;
        const QRectF inside = QRectF(now.picture.rect()).adjusted(edge, edge, -edge, -edge);
        return row.isColumn ? row.box.left() < inside.left() || row.box.right() > inside.right()
                            : row.box.top() < inside.top() || row.box.bottom() > inside.bottom();
    };
    now.rows.removeIf([&](const SeenRow &row) {
        return (row.text.contains(button) || isCut(row)) && letterOf(row.box) < 0.7 * letter;
    });
}

static bool isMostlyThere(const SeenText &line, const QImage &now) {
    double letters = 0, there = 0;
    for (const SeenRow &row : line.rows) {
        letters += double(row.text.size());
        there += double(row.text.size()) * partThere(row, line.picture, now);
    }
    // Rows weigh by their letters: with 20 letters there and 5 gone, 0.8 is enough. A line without
    // letters compares 0 with 0 and doesn't count as there.
    return there > 0.6 * letters;
}

/// What a window shows above the end of a long row, where both are read as one text.
static SeenRow partAbove(const SeenText &line, SeenRow row) {
    static const QRegularExpression cutLetter("^. ");  // by the edge of the window
    for (const SeenRow &below : line.rows) {
        const qsizetype same = std::ranges::mismatch(below.text, row.text).in1 - below.text.begin();
        if (same < 2 || !below.box.contains(row.box.center())) continue;
        const double part = double(same) / double(below.text.size());
        // If the whole row agrees, this leaves an empty text, which the caller treats as no part
        // above.
        row.text = row.text.mid(same).remove(cutLetter);
        if (row.isColumn) row.box.setTop(below.box.top() + part * below.box.height());
        else row.box.setLeft(below.box.left() + part * below.box.width());
        return row;
    }
    return {};
}

/// Where a row begins and ends.
static std::pair<double, double> endsOf(const SeenRow &row) {
    return row.isColumn ? std::pair(row.box.top(), row.box.bottom())
                        : std::pair(row.box.left(), row.box.right());
}

/// Whether the row begins where the other one does, or directly below what is said there: behind
/// the speaker's name and 「. Centred text and text on the right grow there from their middle or
/// end, but what stands so below complete speech is an answer.
static bool isAligned(const SeenRow &row, const SeenRow &other) {
    static const QRegularExpression speech("[「『(:](?!.*[」』)]$)"), complete("[」』)]$"),
        spoken("^[「『(]");
    const double letter = std::max(letterOf(row.box), letterOf(other.box)), near = 1.3 * letter,
                 centred = 0.7 * letter,
                 down =
                     row.isColumn ? placeOf(other) - placeOf(row) : placeOf(row) - placeOf(other);
    const auto [begin, end] = endsOf(row);
    const auto [beginBefore, endBefore] = endsOf(other);
    const double indent = begin - beginBefore, middle = (indent + end - endBefore) / 2;
    if (std::abs(indent) < near) return true;
    // A row further up, or more than 2.5 letters below, doesn't go on from the other, even if
    // their middles or ends agree.
    if (down < -centred || down > 2.5 * letter) return false;
    const qsizetype mark = other.text.indexOf(speech);
    // In アキ「行くよ the mark is the third of 6 letters, so in a row 240 long the speech begins 120 in.
    const double said = (endBefore - beginBefore) * double(mark + 1) / double(other.text.size());
    const bool isAnswer = other.text.contains(complete) && !row.text.contains(spoken);
    return (mark >= 0 && down > centred && std::abs(indent - said) < near) ||
        (!isAnswer && std::min(std::abs(middle), std::abs(end - endBefore)) < centred);
}

QList<SeenRow> rowsApart(const SeenText &line, const SeenText &now) {
    if (line.picture.size() != now.picture.size()) return {};
    const auto isThere = [&](const SeenRow &row) {
        return partThere(row, now.picture, line.picture) >= 0.5;
    };
    const bool mayBeCovered = isMostlyThere(line, now.picture);
    QList<SeenRow> apart;
    bool isWindow = false;  // not only the ends of the rows have changed
    for (const SeenRow &row : now.rows) {
        const SeenRow above = mayBeCovered ? partAbove(line, row) : SeenRow();
        if (!above.text.isEmpty() && !isThere(above)) {
            apart += above;
            continue;
        }
        if (isThere(row)) continue;
        // Set only by a row that is new as a whole; parts split off above the line aren't enough
        // for a window.
        isWindow = true;
        // One aligned row means that the text itself has changed, so the rows gathered before it
        // are dropped too.
        if (std::ranges::any_of(
                line.rows, [&](const SeenRow &other) { return isAligned(row, other); }))
            return {};
        apart += row;
    }
    const bool isIcon = apart.size() == 1 && looksLikeIcon(lettersOf(apart[0].text));
    return isWindow && !isIcon ? apart : QList<SeenRow>();
}
