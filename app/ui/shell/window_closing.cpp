#include "window_closing.h"
#include "core/app_engine.h"
#include "core/router.h"

/// One page speaks for all, and comes into sight with its question.
static LeaveGuard *speakerIn(Router &router) {
    if (LeaveGuard *speaker = speakerOf(*router.root())) return speaker;
    auto tabs = router.tabs();
    const int count = int(tabs.count(&tabs));
    for (int tab = router.tab(), seen = 0; seen < count; tab = (tab + 1) % count, ++seen) {
        LeaveGuard *speaker = speakerOf(router.tabStack(tab));
        if (speaker && seen) router.selectTab(tab);
        if (speaker) return speaker;
    }
    return nullptr;
}

void WindowClosing::itemChange(ItemChange change, const ItemChangeData &data) {
    if (change == ItemSceneChange && data.window) data.window->installEventFilter(this);
    QQuickItem::itemChange(change, data);
}

bool WindowClosing::eventFilter(QObject *where, QEvent *event) {
    if (event->type() != QEvent::Close || where != window() || std::exchange(agreed_, false)) return false;
    LeaveGuard *speaker = speakerIn(*AppEngine::of(this).provided<Router>());
    if (!speaker) return false;
    event->ignore();
    closeAfter(attempts_.start(), speaker).start();
    return true;
}

/// A page that is gone by now, as after saving, has nothing left to say.
Task<> WindowClosing::closeAfter(Run, QPointer<LeaveGuard> speaker) {
    agreed_ = co_await speaker->agrees();
    if (agreed_ || !speaker) window()->close();
}
