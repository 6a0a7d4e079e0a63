#include "reading_order.h"
#include "list_slant.h"
#include <QRectF>
#include <algorithm>
#include <optional>

/// The median over the length of the text.
static double usual(std::vector<LineBox> lines, double LineBox::*value) {
    std::ranges::sort(lines, {}, value);
    double rest = 0;
    for (const LineBox &line : lines) rest += line.length / 2;
    for (const LineBox &line : lines) {
        rest -= line.length;
        if (rest <= 0) return line.*value;
    }
    return 0;
}

double usualHeight(const std::vector<LineBox> &lines) { return usual(lines, &LineBox::height); }

double usualAngle(std::vector<LineBox> columns) {
    std::erase_if(columns, [](const LineBox &line) { return !line.column; });
    return usual(columns, &LineBox::angle);
}

/// The angle of a short row depends on its letters.
static bool isShort(const LineBox &row) { return row.length < 4 * row.height; }

/// The slant of a page if nearly all of its rows are short, as in a list of words.
static std::optional<double> slantByColumns(std::vector<LineBox> rows) {
    std::erase_if(rows, [](const LineBox &line) { return line.column; });
    const auto isList = std::ranges::count_if(rows, isShort) > 0.75 * double(rows.size());
    return isList ? std::optional(slantOfList(rows)) : std::nullopt;
}

double usualSlant(std::vector<LineBox> rows) {
    if (const auto slant = slantByColumns(rows)) return *slant;
    std::erase_if(rows, [](const LineBox &line) { return line.column || isShort(line); });
    return usual(rows, &LineBox::angle);
}

bool isVertical(const std::vector<LineBox> &lines) {
    double along = 0;
    for (const LineBox &line : lines) along += line.column ? -line.length : line.length;
    return along < 0;
}

std::vector<Bubble> bubblesOf(const std::vector<LineBox> &columns) {
    const double letter = usualHeight(columns);
    std::vector<Bubble> bubbles;
    for (const LineBox &column : columns) {
        Bubble bubble{{column}, column.area()};
        // behind a space, such as the one after ！
        const auto goesOn = [&](const LineBox &piece) {
            const QPointF way = piece.middle - column.middle;
            const double gap = std::abs(way.y()) - (piece.length + column.length) / 2;
            return std::abs(way.x()) < 0.25 * letter && gap < 1.5 * letter;
        };
        const auto isNear = [&, area = bubble.area](const Bubble &other) {
            // columns of a page may be further apart, but begin at the same height
            const bool aligned = std::abs(other.area.top() - area.top()) < 1.4 * letter;
            const double across = (aligned ? 2.2 : 1.2) * std::max(letter, column.height),
                         along = 0.2 * column.height;
            return other.area.intersects(area.adjusted(-across, -along, across, along)) ||
                std::ranges::any_of(other.columns, goesOn);
        };
        std::erase_if(bubbles, [&](const Bubble &other) {
            if (!isNear(other)) return false;
            bubble.columns.insert(bubble.columns.end(), other.columns.begin(), other.columns.end());
            bubble.area |= other.area;
            return true;
        });
        bubbles.push_back(bubble);
    }
    return bubbles;
}

namespace {

/// Sorts by rows from top to bottom, and within a row from left to right. `area` returns the
/// bounding rectangle.
template <class Thing>
void readByRows(std::vector<Thing> &things, auto area) {
    std::ranges::sort(things, {}, [&](const Thing &thing) { return area(thing).center().y(); });
    for (auto first = things.begin(); first != things.end();) {
        const double bottom = area(*first).bottom();
        const auto next = std::find_if(first, things.end(),
            [&](const Thing &thing) { return area(thing).center().y() > bottom; });
        std::sort(first, next, [&](const Thing &a, const Thing &b) {
            return area(a).center().x() < area(b).center().x();
        });
        first = next;
    }
}

QRectF around(QPointF middle, double width, double height) {
    return {middle.x() - width / 2, middle.y() - height / 2, width, height};
}

void readColumns(std::vector<LineBox> &lines) {
    auto bubbles = bubblesOf(lines);
    readByRows(bubbles, [](const Bubble &bubble) {
        return around({-bubble.area.center().x(), bubble.area.center().y()}, bubble.area.width(),
            bubble.area.height());
    });
    lines.clear();
    for (Bubble &bubble : bubbles) {
        // rotated coordinates, in which columns are rows
        readByRows(bubble.columns, [](const LineBox &column) {
            return around({column.middle.y(), -column.middle.x()}, column.length, column.height);
        });
        lines.insert(lines.end(), bubble.columns.begin(), bubble.columns.end());
    }
}

struct Row {
    LineBox line;
    QRectF area;  // in the coordinates of the page, which may be rotated
};

/// Groups rows, sorted from top to bottom, that are below each other and begin at the same place.
std::vector<std::vector<QRectF>> paragraphsOf(const std::vector<Row> &rows) {
    std::vector<std::vector<QRectF>> paragraphs;
    for (const Row &row : rows) {
        const auto above = std::ranges::find_if(paragraphs, [&](const auto &paragraph) {
            const QPointF step = row.area.topLeft() - paragraph.back().topLeft();
            const double letter = paragraph.back().height();
            return std::abs(step.x()) < 1.5 * letter && step.y() < 2.6 * letter;
        });
        if (above == paragraphs.end()) paragraphs.push_back({row.area});
        else above->push_back(row.area);
    }
    return paragraphs;
}

double median(const std::vector<QRectF> &rows, double (QRectF::*value)() const) {
    std::vector<double> values;
    for (const QRectF &row : rows) values.push_back((row.*value)());
    const auto middle = values.begin() + std::ssize(values) / 2;
    std::ranges::nth_element(values, middle);
    return *middle;
}

/// The area of a wrapped text, most of whose rows end at the same place, unlike those of menus and
/// tables. The boxes of some rows are too long.
std::optional<QRectF> wrappedText(const std::vector<QRectF> &rows) {
    const double letter = median(rows, &QRectF::height), right = median(rows, &QRectF::right);
    const QRectF text(QPointF(median(rows, &QRectF::left), rows.front().top()),
        QPointF(right, rows.back().bottom()));
    const auto full = std::ranges::count_if(
        rows, [&](const QRectF &row) { return std::abs(row.right() - right) < 2.5 * letter; });
    const bool isWrapped =
        rows.size() > 2 && text.width() > 9.5 * letter && 2 * full >= std::ssize(rows);
    return isWrapped ? std::optional(text) : std::nullopt;
}

/// The space between two adjacent texts side by side.
std::optional<QRectF> gutterOf(const std::vector<Row> &rows) {
    std::vector<QRectF> texts;
    for (const auto &paragraph : paragraphsOf(rows))
        if (const auto text = wrappedText(paragraph)) texts.push_back(*text);
    std::vector<QRectF> gutters;
    for (const QRectF &left : texts) {
        for (const QRectF &right : texts) {
            const QRectF gutter(QPointF(left.right(), std::max(left.top(), right.top())),
                QPointF(right.left(), std::min(left.bottom(), right.bottom())));
            const double shorter = std::min(left.height(), right.height());
            if (gutter.isValid() && gutter.height() > 0.5 * shorter) gutters.push_back(gutter);
        }
    }
    if (gutters.empty()) return {};
    return std::ranges::min(gutters, {}, &QRectF::width);
}

/// Reads texts side by side one after another, but headings above them and what is below them
/// across their whole width.
void readRows(std::vector<Row> &rows) {
    const auto area = [](const Row &row) { return row.area; };
    readByRows(rows, area);
    const auto gutter = gutterOf(rows);
    if (!gutter) return;
    std::vector<QRectF> areas;
    std::ranges::transform(rows, std::back_inserter(areas), &Row::area);
    const double rim = 2 * median(areas, &QRectF::height);
    double top = -INFINITY, bottom = INFINITY;
    for (const QRectF &area : areas) {
        const double y = area.center().y();
        const bool isAcross =
            area.left() < gutter->left() - rim && area.right() > gutter->right() + rim;
        if (!isAcross) continue;
        if (y < gutter->center().y()) top = std::max(top, y);
        else bottom = std::min(bottom, y);
    }
    std::vector<Row> parts[4];
    for (const Row &row : rows) {
        const QPointF place = row.area.center();
        const int part = place.y() <= top ? 0
            : place.y() >= bottom         ? 3
            : place.x() < gutter->left()  ? 1
                                          : 2;
        parts[part].push_back(row);
    }
    rows.clear();
    for (auto &part : parts) {
        readRows(part);
        rows.insert(rows.end(), part.begin(), part.end());
    }
}

void readRows(std::vector<LineBox> &lines) {
    double angle = 0, length = 0;
    for (const LineBox &line : lines) {
        if (line.column) continue;
        angle += line.angle * line.length;
        length += line.length;
    }
    const LineBox page{.angle = slantByColumns(lines).value_or(angle / length)};
    std::vector<Row> rows;
    for (const LineBox &line : lines)
        rows.push_back({line, around(page.from(line.middle), line.length, line.height)});
    readRows(rows);
    std::ranges::transform(rows, lines.begin(), &Row::line);
}

/// Whether `small` is furigana: smaller, and directly above the line or right of the column.
bool isReadingOf(const LineBox &line, const LineBox &small) {
    const QPointF place = line.from(small.middle);
    const double gap = -place.y() - (line.height + small.height) / 2;
    // the box of a short one may be higher than its letters
    const double highest = small.length > 8 * small.height ? 0.6 : 0.72;
    return line.column == small.column && small.height < highest * line.height &&
        std::abs(place.x()) < std::max(line.length, small.length) / 2 && place.y() < 0 &&
        gap < 0.4 * line.height;
}

}  // namespace

void dropFurigana(std::vector<LineBox> &lines) {
    const auto all = lines;
    const auto isBeside = [&](const LineBox &small) {
        return std::ranges::any_of(
            all, [&](const LineBox &line) { return isReadingOf(line, small); });
    };
    std::erase_if(lines, isBeside);
    // the box of a line may contain furigana too, so that the line above only seems small
    const double usual = usualHeight(lines);
    lines = all;
    std::erase_if(lines, [&](const LineBox &small) {
        const bool isEdge = small.column && small.height < 0.35 * usual;  // of the furigana
        return isEdge || (small.height < 0.8 * usual && isBeside(small));
    });
}

void putInReadingOrder(std::vector<LineBox> &lines) {
    isVertical(lines) ? readColumns(lines) : readRows(lines);
}
