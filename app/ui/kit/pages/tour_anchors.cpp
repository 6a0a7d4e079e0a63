/*
 * Maps identifiers to items and tells where such an item lies in the scene. A TourAnchor enters
 * its parent item, and the queries build on each other: the whole box, what the nearest Flickable
 * around it shows of that, and the same again if nothing is cut off above or below.
 */
#include "tour_anchors.h"
#include "core/app_engine.h"

// Another item may have taken over the identifier in the meantime, and its entry has to stay.
void TourAnchors::unregisterItem(const QString &identifier, QQuickItem *item) {
    if (items_.value(identifier) == item) items_.remove(identifier);
}

static QRectF boxOf(const QQuickItem &item) { return item.mapRectToScene({0, 0, item.width(), item.height()}); }

std::optional<QRectF> TourAnchors::boxOf(const QString &identifier) const {
    const QQuickItem *item = items_.value(identifier);
    if (!item || !item->window() || !item->isVisible() || item->size().isEmpty()) return std::nullopt;
    return ::boxOf(*item);
}

std::optional<QRectF> TourAnchors::rectOf(const QString &identifier) const {
    const auto box = boxOf(identifier);
    if (!box) return std::nullopt;
    const QQuickItem *view = items_[identifier]->parentItem();
    while (view && !view->inherits("QQuickFlickable")) view = view->parentItem();
    if (!view) return box;
    const QRectF seen = box->intersected(::boxOf(*view));
    return seen.isEmpty() ? std::nullopt : std::optional(seen);
}

std::optional<QRectF> TourAnchors::fullyVisibleRectOf(const QString &identifier) const {
    const auto seen = rectOf(identifier), box = boxOf(identifier);
    // Rounding may cost half a pixel: of a box down to 200, a view that ends at 199.6 shows the
    // whole, one that ends at 199 doesn't. The sides aren't compared. `box` is set whenever `seen`
    // is.
    const bool whole = seen && seen->top() - box->top() <= 0.5 && box->bottom() - seen->bottom() <= 0.5;
    return whole ? seen : std::nullopt;
}

TourAnchor::TourAnchor(QObject *item) : QObject(item), anchors_(AppEngine::of(item).provided<TourAnchors>()) {}

void TourAnchor::setIdentifier(const QString &identifier) {
    if (identifier == identifier_) return;
    auto *item = static_cast<QQuickItem *>(parent());
    if (anchors_ && !identifier_.isEmpty()) anchors_->unregisterItem(identifier_, item);
    identifier_ = identifier;
    if (anchors_ && !identifier_.isEmpty()) anchors_->registerItem(identifier_, item);
    emit identifierChanged();
}
