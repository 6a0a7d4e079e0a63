#include "window_close_guard.h"
#include "core/app_engine.h"
#include "core/router.h"
#include "native/window_system.h"
#include <QEventLoop>
#include <QGuiApplication>
#include <QSessionManager>

WindowCloseGuard::WindowCloseGuard() {
    connect(qGuiApp, &QGuiApplication::commitDataRequest, this, &WindowCloseGuard::confirmLogout);
}

void WindowCloseGuard::itemChange(ItemChange change, const ItemChangeData &data) {
    if (change == ItemSceneChange && data.window) data.window->installEventFilter(this);
    QQuickItem::itemChange(change, data);
}

bool WindowCloseGuard::eventFilter(QObject *where, QEvent *event) {
    // the learner continues, since the desktop didn't end after all
    if (event->type() == QEvent::KeyPress || event->type() == QEvent::MouseButtonPress)
        agreed_ = false;
    if (event->type() != QEvent::Close || where != window() || std::exchange(agreed_, false))
        return false;
    const auto agreement = confirmLeaving();
    if (agreement.settled()) return false;  // no confirmation was necessary
    event->ignore();
    // the window may be minimized or below a game, so bring the question to the front
    raiseAndActivate(*window());
    closeAfter(attempts_.start(), agreement).detach();
    return true;
}

Task<bool> WindowCloseGuard::confirmLeaving() {
    return AppEngine::of(this).provided<Router>()->confirmLeaving();
}

Task<> WindowCloseGuard::closeAfter(Run, Task<bool> agreement) {
    agreed_ = co_await agreement;
    if (agreed_) window()->close();
}

/// The desktop takes the return of this function for the agreement, so it waits for the answer.
void WindowCloseGuard::confirmLogout(QSessionManager &desktop) {
    if (agreed_) return;  // some desktops ask twice
    const auto agreement = confirmLeaving();
    if (agreement.settled() || !desktop.allowsInteraction()) return;
    raiseAndActivate(*window());
    const auto waiting = std::make_shared<QEventLoop>();
    logOutAfter(agreement, desktop).whenSettled([waiting] { waiting->quit(); });
    waiting->exec();
}

Task<> WindowCloseGuard::logOutAfter(Task<bool> agreement, QSessionManager &desktop) {
    agreed_ = co_await agreement;
    if (!agreed_) desktop.cancel();
}
