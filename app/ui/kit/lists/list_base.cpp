#include "list_base.h"
#include <QScopedValueRollback>

void ListBase::setSource(ListViewModel *source) {
    if (source_) source_->disconnect(this);
    source_ = source;
    setModel(QVariant::fromValue<QObject *>(source ? source->rows() : nullptr));
    if (source) connect(source, &ViewModel::changed, this, &ListBase::polish);
    emit sourceChanged();
}

void ListBase::setFollowing(bool following) {
    if (following == following_) return;
    following_ = following;
    polish();
    emit followingChanged();
}

void ListBase::componentComplete() {
    leastAbove_ = topMargin();
    QQuickListView::componentComplete();
}

void ListBase::viewportMoved(Qt::Orientations along) {
    QQuickListView::viewportMoved(along);
    const qreal way = contentY() - std::exchange(seenAt_, contentY());
    const bool pushed = shape_ != shape();  // by what has become larger or smaller since the last frame
    if (pushed && !arranging_) polish();
    if (way != 0 && !arranging_ && (!pushed || isMoving())) emit scrolled(way > 0 && end() - contentY() <= 20);
    arrange();
    askForMore();
}

void ListBase::updatePolish() {
    const QScopedValueRollback arranging(arranging_, true);
    const QPointer<QQuickItem> read = contentY() > originY() ? firstInSight() : nullptr;
    const qreal place = read ? read->y() - contentY() : 0;
    QQuickListView::updatePolish();
    const qreal before = contentY();
    if (standsLow_) setTopMargin(std::max(leastAbove_, isWhole() ? height() - contentHeight() - bottomMargin() : 0));  // not by a binding: the rows are laid out anew at once
    if (following_ && isVisible() && !isMoving()) followEnd(before);  // a learner who begins to scroll is not held back
    else if (read && read->parentItem() == contentItem() && read->y() - contentY() != place) setContentY(read->y() - place);
    shape_ = shape();
    arrange();
    askForMore();
}

void ListBase::itemChange(ItemChange change, const ItemChangeData &data) {
    QQuickListView::itemChange(change, data);
    if (change == ItemVisibleHasChanged) polish();
}

void ListBase::geometryChange(const QRectF &now, const QRectF &before) {
    const QScopedValueRollback arranging(arranging_, true);
    QQuickListView::geometryChange(now, before);
    if (following_ || standsLow_) polish();
}

/// All rows are made, so that their height is known.
bool ListBase::isWhole() const { return count() > 0 && itemAtIndex(0) && itemAtIndex(count() - 1); }

qreal ListBase::end() const { return originY() + std::max(-topMargin(), contentHeight() + bottomMargin() - height()); }

/// Only in sight: rows that nobody sees grow as long as they are moved, and their end is never reached.
void ListBase::followEnd(qreal before) {
    const qreal way = end() - before;
    if (std::abs(way) < 0.5) return;
    setContentY(end());
    emit followed(way);
}

QQuickItem *ListBase::firstInSight() const {
    const auto rows = contentItem()->childItems();
    const auto first = std::ranges::find_if(rows, [this](const QQuickItem *row) { return row->isVisible() && row->y() + row->height() > contentY(); });
    return first == rows.end() ? nullptr : *first;
}

void ListBase::askForMore() {
    const qreal below = originY() + contentHeight() - contentY() - height();
    if (source_ && isVisible() && below < 400) QMetaObject::invokeMethod(source_, &ListViewModel::more, Qt::QueuedConnection);
}

void ListBase::arrange() {
    auto rows = contentItem()->childItems();
    if (std::ranges::is_sorted(rows, {}, &QQuickItem::y)) return;
    std::ranges::sort(rows, {}, &QQuickItem::y);
    for (qsizetype i = 1; i < rows.size(); ++i) rows[i]->stackAfter(rows[i - 1]);
}

/// Rows are focus scopes or controls themselves, so what comes next in the order of Tab tells.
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
    const auto row = std::ranges::find_if(rows, [=](const QQuickItem *row) { return row == item || row->isAncestorOf(item); });
    return row == rows.end() ? -1 : row - rows.begin();
}

QQuickItem *ListBase::beside(QQuickItem *item, bool after) const {
    const auto rows = rowsWithControls();
    const qsizetype place = placeOf(item, rows);
    const QQuickItem *row = place < 0 ? nullptr : rows.value(place + (after ? 1 : -1));
    return row ? controlOf(row) : nullptr;
}

QQuickItem *ListBase::nearestInSight(QQuickItem *item) const {
    const auto rows = rowsWithControls();
    const qsizetype place = placeOf(item, rows);
    if (place < 0) return item;
    const qreal middle = rows[place]->y() + rows[place]->height() / 2 - contentY();
    if (middle > 0 && middle < height()) return item;
    QList<QQuickItem *> whole = rows;
    whole.removeIf([this](const QQuickItem *row) { return row->y() < contentY() || row->y() + row->height() > contentY() + height(); });
    return whole.isEmpty() ? item : controlOf(middle < 0 ? whole.first() : whole.last());
}
