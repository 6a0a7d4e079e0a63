#include "reading_order.h"
#include <QRectF>
#include <algorithm>

/// The median over the length of the text.
static double usual(std::vector<LineBox> lines, double LineBox::*value) {
    std::ranges::sort(lines, {}, value);
    double rest = 0;
    for (const LineBox &line : lines) rest += line.length / 2;
    for (const LineBox &line : lines)
        if ((rest -= line.length) <= 0) return line.*value;
    return 0;
}

double usualHeight(const std::vector<LineBox> &lines) { return usual(lines, &LineBox::height); }

double usualAngle(std::vector<LineBox> columns) {
    std::erase_if(columns, [](const LineBox &line) { return !line.column; });
    return usual(columns, &LineBox::angle);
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
        const auto isNear = [&, area = bubble.area](const Bubble &other) {
            // columns of a page may be further apart, but begin at the same height
            const bool aligned = std::abs(other.area.top() - area.top()) < 1.4 * letter;
            const double across = (aligned ? 1.7 : 1.2) * std::max(letter, column.height),
                         along = 0.2 * column.height;
            return other.area.intersects(area.adjusted(-across, -along, across, along));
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

void readRows(std::vector<LineBox> &lines) {
    double angle = 0, length = 0;
    for (const LineBox &line : lines) {
        if (line.column) continue;
        angle += line.angle * line.length;
        length += line.length;
    }
    const LineBox page{.angle = angle / length};
    readByRows(lines, [&](const LineBox &line) {
        return around(page.from(line.middle), line.length, line.height);
    });
}

/// Whether `small` is furigana: smaller, and directly above the line or right of the column.
bool isReadingOf(const LineBox &line, const LineBox &small) {
    const QPointF place = line.from(small.middle);
    const double gap = -place.y() - (line.height + small.height) / 2;
    return line.column == small.column && small.height < 0.72 * line.height &&
        std::abs(place.x()) < line.length / 2 && place.y() < 0 && gap < 0.4 * line.height;
}

}  // namespace

void dropFurigana(std::vector<LineBox> &lines) {
    const auto all = lines;
    // the box of a line may contain furigana too, so that the line above only seems small
    const double usual = usualHeight(all);
    std::erase_if(lines, [&](const LineBox &small) {
        return small.height < 0.8 * usual &&
            std::ranges::any_of(all, [&](const LineBox &line) { return isReadingOf(line, small); });
    });
}

void putInReadingOrder(std::vector<LineBox> &lines) {
    isVertical(lines) ? readColumns(lines) : readRows(lines);
}
