#include "window_close_guard.h"
#include "core/app_engine.h"
#include "core/router.h"
#include "native/window_system.h"

void WindowCloseGuard::itemChange(ItemChange change, const ItemChangeData &data) {
    if (change == ItemSceneChange && data.window) data.window->installEventFilter(this);
    QQuickItem::itemChange(change, data);
}

bool WindowCloseGuard::eventFilter(QObject *where, QEvent *event) {
    if (event->type() != QEvent::Close || where != window() || std::exchange(agreed_, false))
        return false;
    const auto agreement = AppEngine::of(this).provided<Router>()->confirmLeaving();
    if (agreement.settled()) return false;  // no confirmation was necessary
    event->ignore();
    // the window may be minimized or below a game, so bring the question to the front
    raiseAndActivate(*window());
    closeAfter(attempts_.start(), agreement).start();
    return true;
}

Task<> WindowCloseGuard::closeAfter(Run, Task<bool> agreement) {
    agreed_ = co_await agreement;
    if (agreed_) window()->close();
}
