/*
 * Finds registered items by identifier, measures them in scene coordinates and scrolls the nearest
 * flickable around them to show them. Each `TourAnchor` registers its parent item under its
 * identifier. `reveal()` stacks the scroll positions it changes, and `restore()` takes them back.
 */
#include "tour_anchors.h"
#include "core/app_engine.h"
#include <private/qquickflickable_p.h>
#include <private/qquickpositioners_p.h>

void TourAnchors::unregisterItem(const QString &identifier, QQuickItem *item) {
    // If the identifier stands for another item by now, that entry stays.
    if (items_.value(identifier) == item) items_.remove(identifier);
}

/// Without the bottom padding of a column.
static QRectF boxOf(const QQuickItem &item) {
    const auto *column = qobject_cast<const QQuickBasePositioner *>(&item);
    return item.mapRectToScene(
        {0, 0, item.width(), item.height() - (column ? column->bottomPadding() : 0)});
}

static QQuickFlickable *viewAround(const QQuickItem &item) {
    for (QQuickItem *parent = item.parentItem(); parent; parent = parent->parentItem())
        if (auto *view = qobject_cast<QQuickFlickable *>(parent)) return view;
    return nullptr;
}

std::optional<QRectF> TourAnchors::boxOf(const QString &identifier) const {
    const QQuickItem *item = items_.value(identifier);
    if (!item || !item->window() || !item->isVisible() || item->size().isEmpty())
        return std::nullopt;
    // The `::` is needed, since the member of the same name hides the free function.
    return ::boxOf(*item);
}

std::optional<QRectF> TourAnchors::rectOf(const QString &identifier) const {
    const auto box = boxOf(identifier);
    if (!box) return std::nullopt;
    const QQuickItem *view = viewAround(*items_[identifier]);
    if (!view) return box;
    const QRectF seen = box->intersected(::boxOf(*view));
    return seen.isEmpty() ? std::nullopt : std::optional(seen);
}

std::optional<QRectF> TourAnchors::fullyVisibleRectOf(const QString &identifier) const {
    const auto seen = rectOf(identifier), box = boxOf(identifier);
    // Scrolling can leave fractions of a pixel, so an edge cut by 0.3 still counts as visible.
    // Only top and bottom matter, not the sides.
    const bool whole =
        seen && seen->top() - box->top() <= 0.5 && box->bottom() - seen->bottom() <= 0.5;
    return whole ? seen : std::nullopt;
}

/// Centres the item, or aligns its top if it is higher than half of the view.
std::optional<QRectF> TourAnchors::reveal(const QString &identifier) {
    const auto box = boxOf(identifier);
    auto *view = box && !fullyVisibleRectOf(identifier) ? viewAround(*items_[identifier]) : nullptr;
    if (view) {
        // Saved before the scroll. An item already in full view gets here neither to scroll nor to
        // save.
        before_.emplace_back(view, view->contentY());
        const QRectF frame = ::boxOf(*view);
        // In a view of height 600, a box of 200 gets 200 above it, and one of 400 gets 0.
        const qreal above =
            box->height() > frame.height() / 2 ? 0 : (frame.height() - box->height()) / 2;
        const qreal first = view->originY() - view->topMargin(),
                    last = view->originY() + view->contentHeight() + view->bottomMargin() -
            view->height();
        // With contentY 0, the box at 900, the frame at 100 and 200 above, the target is 600. If
        // the content is shorter than the view, `last` is below `first`, which `std::clamp`
        // doesn't allow, hence the `max`.
        view->setContentY(std::clamp(
            view->contentY() + box->top() - frame.top() - above, first, std::max(first, last)));
    }
    // Measured again, since the scroll has moved the item.
    return rectOf(identifier);
}

void TourAnchors::restore() {
    // Goes backwards, so that a view revealed twice, first from 0 and then from 300, ends at 0.
    for (; !before_.empty(); before_.pop_back())
        if (const auto &[view, y] = before_.back(); view) view->setContentY(y);
}

TourAnchor::TourAnchor(QObject *item)
    : QObject(item), anchors_(AppEngine::of(item).provided<TourAnchors>()) {}

void TourAnchor::setIdentifier(const QString &identifier) {
    if (identifier == identifier_) return;
    auto *item = static_cast<QQuickItem *>(parent());
    // The old entry must go while `identifier_` still holds its key. An empty identifier is never
    // registered.
    if (anchors_ && !identifier_.isEmpty()) anchors_->unregisterItem(identifier_, item);
    identifier_ = identifier;
    if (anchors_ && !identifier_.isEmpty()) anchors_->registerItem(identifier_, item);
    emit identifierChanged();
}
