#include "text_place.h"
#include "core/japanese.h"
#include "letter_changes.h"
#include <QRegularExpression>
#include <algorithm>

static double letterOf(const QRectF &row) { return std::min(row.width(), row.height()); }

bool hasSamePlace(const SeenText &a, const SeenText &b) {
    if (a.rows.isEmpty() || b.rows.isEmpty()) return false;
    const QRectF one = a.rows.first().box, other = b.rows.first().box;
    const double letter = std::max(letterOf(one), letterOf(other));
    const QPointF middle = other.center() - one.center(), begin = other.topLeft() - one.topLeft();
    const bool isColumn = a.rows.first().isColumn;
    const double across = isColumn ? middle.x() : middle.y();
    const auto along = [&](QPointF way) { return std::abs(isColumn ? way.y() : way.x()); };
    return std::abs(across) < 0.3 * letter && std::min(along(begin), along(middle)) < 0.7 * letter;
}

void removeButtons(const SeenText &line, SeenText &now) {
    static const QRegularExpression button("^[A-Z][A-Za-z. ]{2,}$");
    double letter = 0;
    for (const SeenRow &row : line.rows + now.rows)
        if (std::ranges::any_of(row.text, isJapanese)) letter = std::max(letter, letterOf(row.box));
    now.rows.removeIf([&](const SeenRow &row) {
        return row.text.contains(button) && letterOf(row.box) < 0.7 * letter;
    });
}

QList<SeenRow> rowsApart(const SeenText &line, const SeenText &now) {
    const auto isAligned = [](const SeenRow &row, const SeenRow &other) {
        const QPointF way = row.box.topLeft() - other.box.topLeft();
        return std::abs(row.isColumn ? way.y() : way.x()) <
            1.3 * std::max(letterOf(row.box), letterOf(other.box));
    };
    if (line.picture.size() != now.picture.size()) return {};
    QList<SeenRow> apart;
    for (const SeenRow &row : now.rows) {
        if (partThere(row, now.picture, line.picture) >= 0.5) continue;
        if (std::ranges::any_of(
                line.rows, [&](const SeenRow &other) { return isAligned(row, other); }))
            return {};
        apart += row;
    }
    return apart.size() > 1 ? apart : QList<SeenRow>();
}
