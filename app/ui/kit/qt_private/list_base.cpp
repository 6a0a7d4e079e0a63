/*
 * Shows the rows of a source model, keeps the reader's place across layouts and asks for more rows
 * near the end. A change of the source, or becoming visible, only requests a polish;
 * `updatePolish()` then does the work around the base layout. Scrolling also sorts the rows and
 * checks for the end.
 */
#include "list_base.h"
#include <QQuickWindow>

void ListBase::setSource(ListViewModel *source) {
    if (source_) source_->disconnect(this);
    source_ = source;
    setModel(QVariant::fromValue<QObject *>(source ? source->rows() : nullptr));
    if (source) connect(source, &ViewModel::changed, this, &ListBase::polish);
    emit sourceChanged();
}

/// What has changed while the list was hidden may need more rows.
void ListBase::itemChange(ItemChange change, const ItemChangeData &data) {
    QQuickListView::itemChange(change, data);
    if (change == ItemVisibleHasChanged && data.boolValue) polish();
}

void ListBase::viewportMoved(Qt::Orientations along) {
    QQuickListView::viewportMoved(along);
    arrange();
    fetchMoreAtEnd();
}

void ListBase::updatePolish() {
    const bool staysAtTop = std::exchange(staysAtTop_, false);
    // This row is the anchor. At y 500 with contentY 480 its place is 20; if it lands at 560,
    // contentY becomes 540. The layout may delete it, hence the `QPointer`.
    const QPointer<QQuickItem> read =
        !staysAtTop && contentY() > originY() ? firstInSight() : nullptr;
    const qreal place = read ? read->y() - contentY() : 0;
    QQuickListView::updatePolish();
    if (read && read->parentItem() == contentItem() && read->y() - contentY() != place)
        setContentY(read->y() - place);
    if (staysAtTop) setContentY(originY() - topMargin());
    arrange();
    fetchMoreAtEnd();
}

QQuickItem *ListBase::firstInSight() const {
    const auto rows = contentItem()->childItems();
    // The first match is the topmost row only because `arrange()` has sorted the children.
    const auto first = std::ranges::find_if(rows, [this](const QQuickItem *row) {
        return row->isVisible() && row->y() + row->height() > contentY();
    });
    return first == rows.end() ? nullptr : *first;
}

/// Earlier for those who go from row to row with the keys: they would stay on the last one, and
/// change it again, until more have arrived.
void ListBase::fetchMoreAtEnd() {
    const bool byKeys = window() && contentItem()->isAncestorOf(window()->activeFocusItem());
    const qreal below = originY() + contentHeight() - contentY() - height();
    // With a height of 600, keys fetch within 1800 of the end, otherwise 400. The call is queued,
    // so that it doesn't run in the middle of a layout or scroll.
    if (source_ && !source_->appending() && isVisible() && below < (byKeys ? 3 * height() : 400))
        QMetaObject::invokeMethod(source_, &ListViewModel::fetchMore, Qt::QueuedConnection);
}

void ListBase::arrange() {
    auto rows = contentItem()->childItems();
    // Rows created while scrolling up come last among the children, whose order Tab follows.
    if (!std::ranges::is_sorted(rows, {}, &QQuickItem::y)) {
        std::ranges::sort(rows, {}, &QQuickItem::y);
        for (qsizetype i = 1; i < rows.size(); ++i) rows[i]->stackAfter(rows[i - 1]);
    }
    rowFocus_.chooseTabStop();
}
