#include "stale_press_filter.h"
#include "core/page_stack.h"
#include "quick_press.h"
#include <QQuickWindow>

StalePressFilter::StalePressFilter() { qGuiApp->installEventFilter(this); }

static const QQuickWindow *activeWindow() {
    return qobject_cast<QQuickWindow *>(QGuiApplication::focusWindow());
}

static bool isTextField(const QQuickItem *item) {
    return item && item->flags() & QQuickItem::ItemAcceptsInputMethod;
}

static bool pressesButton(int key) {
    return key == Qt::Key_Return || key == Qt::Key_Enter || key == Qt::Key_Space;
}

void StalePressFilter::contentReplaced(const QQuickItem *content) {
    std::erase_if(replaced_, [](const Replaced &before) { return !isRecent(before.time); });
    replaced_.push_back({.content = content, .isWindow = !content, .time = {}});
    replaced_.back().time.start();
    const auto *window = activeWindow();
    QQuickItem *pressed = window ? window->mouseGrabberItem() : nullptr;
    if (pressed && (!content || content->isAncestorOf(pressed))) pressed->ungrabMouse();
}

void StalePressFilter::partClosed(const QQuickItem *part) {
    if (control_ && part->isAncestorOf(control_)) leave();
}

void StalePressFilter::leave() {
    hasWaited_ = !isRecent(pressed_);
    gone_.start();
}

/// Whoever has waited for the server notices less quickly that the page has closed, and so does who
/// clicks once more to be sure. But the button that leads back may be clicked again and again.
bool StalePressFilter::hasJustLeft(const Press &press) const {
    const bool isClosed = !control_ || !page_ || page_->property("leaving").toBool(),
               isToBeSure = isClosed && !press.key && !leadsBack_;
    return isRecent(gone_, hasWaited_ || isToBeSure ? 2 : 1);
}

bool StalePressFilter::eventFilter(QObject *receiver, QEvent *event) {
    const bool isKey = event->type() == QEvent::KeyPress;
    auto *window =
        isKey || event->isPointerEvent() ? qobject_cast<QQuickWindow *>(receiver) : nullptr;
    if (!window) return false;
    if (!isKey) return filterPointer(*static_cast<QPointerEvent *>(event));
    const auto &key = *static_cast<QKeyEvent *>(event);
    if (isSentAgain(key)) return false;
    const bool drops = filterKey(key, window->activeFocusItem());
    followTyping(key);
    if (!drops && key.timestamp()) passed_ = key.key();
    return drops;
}

/// Qt holds each key back until a screen reader has heard of it, and then sends it again. A filter
/// that is younger, as that of the overlay of a game, sees both.
bool StalePressFilter::isSentAgain(const QKeyEvent &event) {
    return !event.timestamp() && std::exchange(passed_, 0) == event.key();
}

bool StalePressFilter::filterPointer(QPointerEvent &event) {
    if (event.points().isEmpty()) return false;
    const QEventPoint &point = event.points().first();
    const Press press{.place = point.position()};
    if (event.isBeginEvent()) dropping_ = drops(press);
    if (!event.isEndEvent()) return dropping_;
    if (std::exchange(dropping_, false)) return true;
    remember(press, event.exclusiveGrabber(point));
    return false;
}

/// On a page that has closed, only the keys that press buttons and send forms: Escape, for example,
/// may close several sheets. What is typed into a field is never lost. Whoever goes on with Tab has
/// noticed where they are.
bool StalePressFilter::filterKey(const QKeyEvent &event, QQuickItem *focused) {
    const bool isTyped = event.key() != Qt::Key_Return && event.key() != Qt::Key_Enter;
    if (!pressesButton(event.key())) pressed_.invalidate();
    if (event.key() == Qt::Key_Tab || event.key() == Qt::Key_Backtab) gone_.invalidate();
    if (isTyped && isTextField(focused)) return false;
    if (meetsReplaced({.key = event.key()}, focused)) return true;
    if (event.isAutoRepeat() || !pressesButton(event.key())) return false;
    const Press press{.key = event.key()};
    if (drops(press)) return true;
    remember(press, focused);
    return false;
}

/// A text consists of letters and of what is typed between them. Digits alone may be answers.
void StalePressFilter::followTyping(const QKeyEvent &event) {
    const QString text = event.text();
    if (!text.isEmpty() && (text[0].isLetter() || (text[0].isPrint() && isRecent(typed_))))
        typed_.start();
    else typed_.invalidate();
}

/// A click beside the controls does nothing that would be repeated, unless it closes a sheet.
static const QQuickItem *controlAt(const QObject *receiver) {
    while (receiver && !receiver->isQuickItemType())
        receiver = receiver->parent();  // a pointer handler
    const auto *item = static_cast<const QQuickItem *>(receiver);
    return item && (item->activeFocusOnTab() || item->property("closes").toBool()) ? item : nullptr;
}

static const QQuickItem *pageOf(const QQuickItem *item) {
    while (item && !qobject_cast<PageStackView *>(item->parentItem())) item = item->parentItem();
    return item;
}

/// A disabled button takes no press: then that of before still counts.
void StalePressFilter::remember(const Press &press, const QObject *receiver) {
    const QQuickItem *control = controlAt(receiver), *page = pageOf(control);
    if (!page) return;
    latest_ = press;
    pressed_.start();
    control_ = control;
    leadsBack_ = control->property("leadsBack").toBool();
    gone_.invalidate();
    if (page != page_) follow(page);
}

/// A page is hidden by the next one, and loses the focus to a sheet.
void StalePressFilter::follow(const QQuickItem *page) {
    const QQuickItem *outermost = page;
    while (const QQuickItem *around = pageOf(outermost->parentItem())) outermost = around;
    const auto update = [this, outermost] {
        if (page_ && page_->isVisible() && outermost->hasFocus()) gone_.invalidate();
        else leave();
    };
    page_ = page;
    disconnect(hiding_);
    disconnect(covering_);
    hiding_ = connect(page, &QQuickItem::visibleChanged, this, update);
    covering_ = connect(outermost, &QQuickItem::focusChanged, this, update);
}

bool StalePressFilter::meetsReplaced(const Press &press, const QQuickItem *focused) const {
    return std::ranges::any_of(replaced_, [&](const Replaced &replaced) {
        const QQuickItem *content = replaced.content;
        if (!isRecent(replaced.time)) return false;
        if (!content) return replaced.isWindow;
        return press.key ? content == focused || content->isAncestorOf(focused)
                         : content->contains(content->mapFromScene(press.place));
    });
}

bool StalePressFilter::repeatsLatest(const Press &press) const {
    return press.key == latest_.key && isSamePlace(press.place, latest_.place);
}

/// Whether this key was pressed just before, and the page has moved the focus since, as from "Next"
/// to the next card, or the same button would undo or repeat what it did.
bool StalePressFilter::countsOnce(const QQuickItem *focused) const {
    const QVariant repeats = focused->property("repeats");
    return isRecent(pressed_) && (focused != control_ || (repeats.isValid() && !repeats.toBool()));
}

bool StalePressFilter::isStale(const Press &press) const {
    const auto *window = activeWindow();
    const QQuickItem *focused = window ? window->activeFocusItem() : nullptr;
    if (meetsReplaced(press, focused) || (hasJustLeft(press) && repeatsLatest(press))) return true;
    if (!pressesButton(press.key) || !focused) return false;
    return (isRecent(typed_) && !isTextField(focused)) ||
        (repeatsLatest(press) && countsOnce(focused));
}

/// While the presses go on, whoever presses has not noticed the change.
bool StalePressFilter::drops(const Press &press) {
    if (!isStale(press)) return false;
    if (repeatsLatest(press) && !leadsBack_) {
        if (hasJustLeft(press)) gone_.start();
        if (isRecent(pressed_)) pressed_.start();
    }
    return true;
}
