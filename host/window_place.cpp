#include "window_place.h"
#include <QGuiApplication>
#include <QScreen>

using namespace std::chrono_literals;

WindowPlace::WindowPlace(QWindow &window, Preferences &preferences)
    : window_(window), kept_(preferences, "window_place", PlaceOnScreen()) {
    // otherwise the window manager chooses the position
    if (kept_.value().width) moveTo(kept_.value());
    if (kept_.value().maximised) window.setWindowStates(Qt::WindowMaximized);
    window.installEventFilter(this);
}

QSize WindowPlace::fitting(QSize wanted, const QWindow &window) {
    const int titleBar = 40;
    return wanted.boundedTo(window.screen()->availableSize() - QSize(0, titleBar))
        .expandedTo(window.minimumSize());
}

/// Ignored if the window wouldn't be completely visible.
void WindowPlace::moveTo(const PlaceOnScreen &place) {
    const QRect last(QPoint(place.x, place.y),
        QSize(place.width, place.height).expandedTo(window_.minimumSize()));
    const bool visible = std::ranges::any_of(QGuiApplication::screens(),
        [&](const QScreen *screen) { return screen->availableGeometry().contains(last); });
    if (visible) window_.setGeometry(last);
    else window_.resize(fitting(last.size(), window_));
}

bool WindowPlace::eventFilter(QObject *, QEvent *event) {
    switch (event->type()) {
    case QEvent::Move:
    case QEvent::Resize:
    case QEvent::WindowStateChange: keepWhenSettled(changes_.start()).start(); break;
    case QEvent::Close: keep(); break;
    default: break;
    }
    return false;
}

/// Debounces the separate events for size and window state.
Task<> WindowPlace::keepWhenSettled(Run) {
    co_await pause(*this, 500ms);
    keep();
}

/// Keeps the normal geometry while the window is maximized.
void WindowPlace::keep() {
    const Qt::WindowStates states = window_.windowStates();
    if (!window_.isVisible() || states & (Qt::WindowMinimized | Qt::WindowFullScreen)) return;
    PlaceOnScreen place = kept_.value();
    place.maximised = states.testFlag(Qt::WindowMaximized);
    if (const QRect now = window_.geometry(); !place.maximised)
        place = {.x = now.x(), .y = now.y(), .width = now.width(), .height = now.height()};
    if (place != kept_.value()) kept_.set(place).start();
}
