/*
 * Decides which row Tab may enter and finds the rows that keys move to. Both work on the visible
 * rows with a usable control, in the order of the column's children, which must therefore run from
 * top to bottom. `visit()` remembers a row and its position, from which `chooseTabStop()` picks
 * the one row that isn't fenced off.
 */
#include "row_focus.h"
#include <private/qquickitem_p.h>
#include <private/qquickitemview_p.h>

/// The first control of a row: the row itself, or the next item in the focus chain. A disabled row
/// can't take the focus.
static QQuickItem *controlOf(const QQuickItem *row) {
    if (!row->isEnabled()) return nullptr;
    if (row->activeFocusOnTab()) return const_cast<QQuickItem *>(row);
    QQuickItem *first = const_cast<QQuickItem *>(row)->nextItemInFocusChain();
    // From a row without controls the chain leads outside, so the row counts as having none.
    return first && row->isAncestorOf(first) ? first : nullptr;
}

QList<QQuickItem *> RowFocus::rowsWithControls() const {
    auto rows = column_->childItems();
    rows.removeIf([](const QQuickItem *row) { return !row->isVisible() || !controlOf(row); });
    return rows;
}

/// Tab skips all other rows, since Qt doesn't enter a tab fence from outside.
void RowFocus::chooseTabStop() {
    auto rows = rowsWithControls();
    if (const auto *list = qobject_cast<QQuickItemView *>(view_)) {
        // Header and footer are never fenced here, and can't become the stop in place of a row.
        rows.removeAll(list->headerItem());
        rows.removeAll(list->footerItem());
    }
    if (rows.isEmpty()) return;
    const auto nearest = std::ranges::min_element(
        rows, {}, [this](const QQuickItem *row) { return std::abs(row->y() - visitedAt_); });
    // If the visited row is gone or has lost its control, the one closest to its former place
    // takes over: with `visitedAt_` 300 and rows at 0, 120 and 280, the last.
    const QQuickItem *stop = rows.contains(visited_) ? visited_.get() : *nearest;
    for (QQuickItem *row : rows) QQuickItemPrivate::get(row)->isTabFence = row != stop;
}

static qsizetype placeOf(const QQuickItem *item, const QList<QQuickItem *> &rows) {
    const auto row = std::ranges::find_if(
        rows, [=](const QQuickItem *row) { return row == item || row->isAncestorOf(item); });
    return row == rows.end() ? -1 : row - rows.begin();
}

QQuickItem *RowFocus::rowOf(QQuickItem *item) const {
    const auto rows = column_->childItems();
    return rows.value(placeOf(item, rows));
}

void RowFocus::visit(QQuickItem *item) {
    visited_ = rowOf(item);
    visitedAt_ = visited_ ? visited_->y() : 0;
    chooseTabStop();
}

QQuickItem *RowFocus::beside(QQuickItem *item, bool after) const {
    const auto rows = rowsWithControls();
    const qsizetype place = placeOf(item, rows);
    // Without the check, an item outside the rows, at place -1, would lead forward to row 0.
    const QQuickItem *row = place < 0 ? nullptr : rows.value(place + (after ? 1 : -1));
    return row ? controlOf(row) : nullptr;
}

QQuickItem *RowFocus::nearestInSight(qreal y) const {
    const qreal top = view_->contentY(), bottom = top + view_->height();
    if (y > top && y < bottom) return nullptr;
    // The column may begin further down in the content, but `y` and the edges of the view are
    // content coordinates.
    const qreal begin = column_->mapToItem(view_->contentItem(), {}).y();
    auto visible = rowsWithControls();
    visible.removeIf([=](const QQuickItem *row) {
        return begin + row->y() + row->height() <= top || begin + row->y() >= bottom;
    });
    auto whole = visible;
    whole.removeIf([=](const QQuickItem *row) {
        return begin + row->y() < top || begin + row->y() + row->height() > bottom;
    });
    const auto &rows = whole.isEmpty() ? visible : whole;
    // With contentY 200, height 400 and rows of 150 at 0, 150, 300 and 450, the last two are
    // whole: `y` 50 gives the one at 300, `y` 700 the one at 450.
    return rows.isEmpty() ? nullptr : controlOf(y <= top ? rows.first() : rows.last());
}
