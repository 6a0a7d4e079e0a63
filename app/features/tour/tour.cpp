/*
 * Leads an overlay through the steps. Each change of step, size or appearance starts show() by
 * turnTo(). It opens another page if needed, lets placeOf() find the anchor and publishes the
 * texts with its rectangle. Waiting is counted in rendered frames, and underWay blocks next() and
 * prev() while a page opens.
 */
#include "tour.h"
#include "app.h"
#include "core/router.h"
#include "kit.h"
#include <QQuickWindow>

static constexpr int pageFrames = 13;   // until a new page is stable
static constexpr int thingFrames = 90;  // until an anchor has stopped moving

void layOver(QQuickItem &item, QQuickItem &below) {
    // The lambda refers to both items. Its connections end with either of them, since one is the
    // sender and the other the context.
    const auto fit = [&] { item.setSize(below.size()); };
    QObject::connect(&below, &QQuickItem::widthChanged, &item, fit);
    QObject::connect(&below, &QQuickItem::heightChanged, &item, fit);
    fit();
    item.setParentItem(below.parentItem());
}

Tour::Tour(QQmlEngine &engine, App &stage, QList<TourStep> steps)
    : ViewModel(Ready),
      stage_(stage),
      steps_(std::move(steps)),
      overlay_(createItem(engine, "Tour/TourOverlay", {{"model", QVariant::fromValue(this)}})) {
    layOver(*overlay_, *stage.view());
    overlay_->forceActiveFocus();
    // Queued, so that a focus change is complete before keepFocus() makes another.
    connect(overlay_->window(), &QQuickWindow::activeFocusItemChanged, this, &Tour::keepFocus,
        Qt::QueuedConnection);
    const auto lookAgain = [this] { turnTo(index_); };
    connect(stage.view(), &QQuickItem::widthChanged, this, lookAgain);
    connect(stage.view(), &QQuickItem::heightChanged, this, lookAgain);
    connect(&stage.kit.appearance, &Appearance::changed, this, lookAgain);
    turnTo(0);
}

Tour::~Tour() { stage_.kit.tourAnchors.restore(); }

/// New pages may take the focus.
void Tour::keepFocus() {
    if (!overlay_->hasActiveFocus()) overlay_->forceActiveFocus();
}

/// Ignored while the next page is opening.
void Tour::next() {
    if (state_.underWay) return;
    if (index_ + 1 < steps_.size()) turnTo(index_ + 1);
    else stop();
}

void Tour::prev() {
    if (!state_.underWay && index_ > 0) turnTo(index_ - 1);
}

Task<> Tour::show(Run run, int index) {
    const TourStep step = steps_[index];
    index_ = index;
    if (location_ != step.location) {
        publish({.index = index, .count = int(steps_.size())});
        // Set before go(), because FirstTour compares location() with the router's path on each
        // change and would end the tour at the old value.
        location_ = step.location;
        stage_.router.go(location_);
        for (int frame = 0; frame < pageFrames; ++frame) co_await nextFrame();
    }
    const QRectF spot = co_await placeOf(run, step.anchor);
    publish({.title = step.title,
        .body = step.body,
        .index = index,
        .count = int(steps_.size()),
        .spot = spot,
        .underWay = false});
}

/// Scrolls an anchor into view and waits until it has stopped moving. Returns an empty rectangle if
/// the page doesn't have it.
Task<QRectF> Tour::placeOf(Run, QString anchor) {
    std::optional<QRectF> before;
    // Two equal rectangles in successive frames count as standing still: tops of 300, 120 and 120
    // return in the third frame. An anchor missing in between starts the comparison anew.
    for (int frame = 0; frame < thingFrames && !anchor.isEmpty(); ++frame) {
        co_await nextFrame();
        const auto now = stage_.kit.tourAnchors.reveal(anchor);
        if (now && now == before) co_return *now;
        before = now;
    }
    co_return QRectF();
}

/// Waits until the window has rendered a frame.
Task<bool> Tour::nextFrame() {
    const auto shown = std::make_shared<Promise<bool>>();
    connect(
        overlay_->window(), &QQuickWindow::frameSwapped, this, [shown] { shown->set(true); },
        Qt::SingleShotConnection);
    // An unchanged window might not render, and the promise would then stay open.
    overlay_->window()->update();
    return shown->wait();
}
