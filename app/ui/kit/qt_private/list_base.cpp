#include "list_base.h"
#include <private/qquickitem_p.h>

void ListBase::setSource(ListViewModel *source) {
    if (source_) source_->disconnect(this);
    source_ = source;
    setModel(QVariant::fromValue<QObject *>(source ? source->rows() : nullptr));
    if (source) connect(source, &ViewModel::changed, this, &ListBase::polish);
    emit sourceChanged();
}

void ListBase::viewportMoved(Qt::Orientations along) {
    QQuickListView::viewportMoved(along);
    arrange();
    fetchMoreAtEnd();
}

void ListBase::updatePolish() {
    const QPointer<QQuickItem> read = contentY() > originY() ? firstInSight() : nullptr;
    const qreal place = read ? read->y() - contentY() : 0;
    QQuickListView::updatePolish();
    if (read && read->parentItem() == contentItem() && read->y() - contentY() != place)
        setContentY(read->y() - place);
    arrange();
    fetchMoreAtEnd();
}

QQuickItem *ListBase::firstInSight() const {
    const auto rows = contentItem()->childItems();
    const auto first = std::ranges::find_if(rows, [this](const QQuickItem *row) {
        return row->isVisible() && row->y() + row->height() > contentY();
    });
    return first == rows.end() ? nullptr : *first;
}

void ListBase::fetchMoreAtEnd() {
    const qreal below = originY() + contentHeight() - contentY() - height();
    if (source_ && isVisible() && below < 400)
        QMetaObject::invokeMethod(source_, &ListViewModel::fetchMore, Qt::QueuedConnection);
}

void ListBase::arrange() {
    auto rows = contentItem()->childItems();
    if (!std::ranges::is_sorted(rows, {}, &QQuickItem::y)) {
        std::ranges::sort(rows, {}, &QQuickItem::y);
        for (qsizetype i = 1; i < rows.size(); ++i) rows[i]->stackAfter(rows[i - 1]);
    }
    chooseTabStop();
}

/// Tab skips all other rows, since Qt doesn't enter a tab fence from outside.
void ListBase::chooseTabStop() {
    auto rows = rowsWithControls();
    rows.removeAll(headerItem());
    rows.removeAll(footerItem());
    if (rows.isEmpty()) return;
    const auto nearest = std::ranges::min_element(
        rows, {}, [this](const QQuickItem *row) { return std::abs(row->y() - visitedAt_); });
    const QQuickItem *stop = rows.contains(visited_) ? visited_.get() : *nearest;
    for (QQuickItem *row : rows) QQuickItemPrivate::get(row)->isTabFence = row != stop;
}

/// The first control of a row: the row itself, or the next item in the focus chain.
static QQuickItem *controlOf(const QQuickItem *row) {
    if (row->activeFocusOnTab()) return const_cast<QQuickItem *>(row);
    QQuickItem *first = const_cast<QQuickItem *>(row)->nextItemInFocusChain();
    return first && row->isAncestorOf(first) ? first : nullptr;
}

QList<QQuickItem *> ListBase::rowsWithControls() const {
    auto rows = contentItem()->childItems();
    rows.removeIf([](const QQuickItem *row) { return !row->isVisible() || !controlOf(row); });
    return rows;
}

static qsizetype placeOf(const QQuickItem *item, const QList<QQuickItem *> &rows) {
    const auto row = std::ranges::find_if(
        rows, [=](const QQuickItem *row) { return row == item || row->isAncestorOf(item); });
    return row == rows.end() ? -1 : row - rows.begin();
}

void ListBase::visit(QQuickItem *item) {
    const auto rows = contentItem()->childItems();
    visited_ = rows.value(placeOf(item, rows));
    visitedAt_ = visited_ ? visited_->y() : 0;
    chooseTabStop();
}

QQuickItem *ListBase::beside(QQuickItem *item, bool after) const {
    const auto rows = rowsWithControls();
    const qsizetype place = placeOf(item, rows);
    const QQuickItem *row = place < 0 ? nullptr : rows.value(place + (after ? 1 : -1));
    return row ? controlOf(row) : nullptr;
}

QQuickItem *ListBase::nearestInSight(qreal y) const {
    const qreal top = contentY(), bottom = top + height();
    if (y > top && y < bottom) return nullptr;
    auto whole = rowsWithControls();
    whole.removeIf(
        [=](const QQuickItem *row) { return row->y() < top || row->y() + row->height() > bottom; });
    return whole.isEmpty() ? nullptr : controlOf(y <= top ? whole.first() : whole.last());
}
