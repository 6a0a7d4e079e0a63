#pragma once
#include "core/list_view_model.h"
#include <QScopedValueRollback>
#include <private/qquicklistview_p.h>

/// A list through which Tab walks from row to row. The one it stands on puts a row that comes back into sight behind all others.
/// It asks its source for more whenever its end is near: after scrolling, but also when few rows are left or the window has grown.
/// What the learner reads stays where it is while the rows above it grow or shrink; a list that is `following` stays at its end instead.
/// Where one `standsLow`, rows that don't fill it stand at its lower edge.
class ListBase : public QQuickListView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(ListViewModel *source READ source WRITE setSource NOTIFY sourceChanged FINAL)
    Q_PROPERTY(bool following READ following WRITE setFollowing NOTIFY followingChanged FINAL)
    Q_PROPERTY(bool standsLow MEMBER standsLow_ FINAL)
public:
    ListViewModel *source() const { return source_; }
    void setSource(ListViewModel *source) {
        if (source_) source_->disconnect(this);
        source_ = source;
        setModel(QVariant::fromValue<QObject *>(source ? source->rows() : nullptr));
        if (source) connect(source, &ViewModel::changed, this, &ListBase::polish);
        emit sourceChanged();
    }

    bool following() const { return following_; }
    void setFollowing(bool following) {
        if (following == following_) return;
        following_ = following;
        polish();
        emit followingChanged();
    }

    /// What can be pressed first in the row after that of an item, or in the row before it.
    Q_INVOKABLE QQuickItem *beside(QQuickItem *item, bool after) const {
        const auto rows = rowsWithControls();
        const qsizetype place = placeOf(item, rows);
        const QQuickItem *row = place < 0 ? nullptr : rows.value(place + (after ? 1 : -1));
        return row ? controlOf(row) : nullptr;
    }
    /// The item itself while most of its row is in sight, otherwise what can be pressed first in the nearest row that is there as a whole.
    Q_INVOKABLE QQuickItem *nearestInSight(QQuickItem *item) const {
        const auto rows = rowsWithControls();
        const qsizetype place = placeOf(item, rows);
        if (place < 0) return item;
        const qreal middle = rows[place]->y() + rows[place]->height() / 2 - contentY();
        if (middle > 0 && middle < height()) return item;
        QList<QQuickItem *> whole = rows;
        whole.removeIf([this](const QQuickItem *row) { return row->y() < contentY() || row->y() + row->height() > contentY() + height(); });
        return whole.isEmpty() ? item : controlOf(middle < 0 ? whole.first() : whole.last());
    }

signals:
    void sourceChanged();
    void followingChanged();
    /// The end has moved on, and what stands before it has moved up so far.
    void followed(qreal way);
    /// The learner has scrolled, perhaps down to the end.
    void scrolled(bool toEnd);

protected:
    void viewportMoved(Qt::Orientations along) override {
        QQuickListView::viewportMoved(along);
        const qreal way = contentY() - std::exchange(seenAt_, contentY());
        const bool pushed = shape_ != shape();      // by what has become larger or smaller since the last frame
        if (pushed && !arranging_) polish();
        if (way != 0 && !arranging_ && (!pushed || isMoving())) emit scrolled(way > 0 && end() - contentY() <= 20);
        arrange();
        askForMore();
    }
    void updatePolish() override {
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
    void componentComplete() override {
        leastAbove_ = topMargin();
        QQuickListView::componentComplete();
    }
    void itemChange(ItemChange change, const ItemChangeData &data) override {
        QQuickListView::itemChange(change, data);
        if (change == ItemVisibleHasChanged) polish();
    }
    void geometryChange(const QRectF &now, const QRectF &before) override {
        const QScopedValueRollback arranging(arranging_, true);
        QQuickListView::geometryChange(now, before);
        if (following_ || standsLow_) polish();
    }

private:
    /// All rows are made, so that their height is known.
    bool isWhole() const { return count() > 0 && itemAtIndex(0) && itemAtIndex(count() - 1); }
    QList<qreal> shape() const { return {height(), topMargin(), originY(), contentHeight()}; }
    qreal end() const { return originY() + std::max(-topMargin(), contentHeight() + bottomMargin() - height()); }
    /// Only in sight: rows that nobody sees grow as long as they are moved, and their end is never reached.
    void followEnd(qreal before) {
        const qreal way = end() - before;
        if (std::abs(way) < 0.5) return;
        setContentY(end());
        emit followed(way);
    }
    /// Rows are focus scopes or controls themselves, so what comes next in the order of Tab tells.
    static QQuickItem *controlOf(const QQuickItem *row) {
        if (row->activeFocusOnTab()) return const_cast<QQuickItem *>(row);
        QQuickItem *first = const_cast<QQuickItem *>(row)->nextItemInFocusChain();
        return first && row->isAncestorOf(first) ? first : nullptr;
    }
    QList<QQuickItem *> rowsWithControls() const {
        auto rows = contentItem()->childItems();
        rows.removeIf([](const QQuickItem *row) { return !row->isVisible() || !controlOf(row); });
        return rows;
    }
    static qsizetype placeOf(const QQuickItem *item, const QList<QQuickItem *> &rows) {
        const auto row = std::ranges::find_if(rows, [=](const QQuickItem *row) { return row == item || row->isAncestorOf(item); });
        return row == rows.end() ? -1 : row - rows.begin();
    }
    QQuickItem *firstInSight() const {
        const auto rows = contentItem()->childItems();
        const auto first = std::ranges::find_if(rows, [this](const QQuickItem *row) { return row->isVisible() && row->y() + row->height() > contentY(); });
        return first == rows.end() ? nullptr : *first;
    }
    void askForMore() {
        const qreal below = originY() + contentHeight() - contentY() - height();
        if (source_ && isVisible() && below < 400) QMetaObject::invokeMethod(source_, &ListViewModel::more, Qt::QueuedConnection);
    }
    void arrange() {
        auto rows = contentItem()->childItems();
        if (std::ranges::is_sorted(rows, {}, &QQuickItem::y)) return;
        std::ranges::sort(rows, {}, &QQuickItem::y);
        for (qsizetype i = 1; i < rows.size(); ++i) rows[i]->stackAfter(rows[i - 1]);
    }

    QPointer<ListViewModel> source_;
    bool following_ = false, standsLow_ = false, arranging_ = false;
    qreal seenAt_ = 0, leastAbove_ = 0;
    QList<qreal> shape_;
};
