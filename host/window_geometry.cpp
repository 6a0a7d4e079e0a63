#include "window_geometry.h"
#include "core/waiting.h"
#include <QGuiApplication>
#include <QScreen>

using namespace std::chrono_literals;

WindowGeometryKeeper::WindowGeometryKeeper(QWindow &window, Preferences &preferences)
    : window_(window), saved_(preferences, "window_place", WindowGeometry()) {
    // otherwise the window manager chooses the position
    if (saved_.value().width) restore(saved_.value());
    if (saved_.value().maximised) window.setWindowStates(Qt::WindowMaximized);
    window.installEventFilter(this);
}

/// X11 tells the place of panels only if there is a single screen.
static QSize placeOfPanels() {
    return QGuiApplication::screens().size() > 1 ? QSize(80, 80) : QSize(0, 0);
}

QSize WindowGeometryKeeper::fitting(QSize wanted, const QWindow &window) {
    const QSize titleBar(0, 40);
    return wanted.boundedTo(window.screen()->availableSize() - placeOfPanels() - titleBar)
        .expandedTo(window.minimumSize());
}

void WindowGeometryKeeper::fit(QWindow &window) {
    const QSize size = fitting(window.size(), window);
    if (size == window.size()) return;
    const QRect screen = window.screen()->availableGeometry();
    const QPoint last = screen.bottomRight() - QPoint(size.width() - 1, size.height() - 1);
    window.setGeometry({{std::clamp(window.x(), screen.left(), last.x()),
                            std::clamp(window.y(), screen.top(), last.y())},
        size});
}

/// Ignored if the window wouldn't be completely visible.
void WindowGeometryKeeper::restore(const WindowGeometry &place) {
    const QRect last(QPoint(place.x, place.y),
        QSize(place.width, place.height).expandedTo(window_.minimumSize()));
    const bool visible = std::ranges::any_of(QGuiApplication::screens(),
        [&](const QScreen *screen) { return screen->availableGeometry().contains(last); });
    if (visible) window_.setGeometry(last);
    else window_.resize(fitting(last.size(), window_));
}

bool WindowGeometryKeeper::eventFilter(QObject *, QEvent *event) {
    switch (event->type()) {
    case QEvent::Move:
    case QEvent::Resize:
    case QEvent::WindowStateChange: saveDebounced(changes_.start()).detach(); break;
    case QEvent::Close: save(); break;
    default: break;
    }
    return false;
}

/// Debounces the separate events for size and window state.
Task<> WindowGeometryKeeper::saveDebounced(Run) {
    co_await pause(*this, 500ms);
    save();
}

/// Keeps the normal geometry while the window is maximized.
void WindowGeometryKeeper::save() {
    const Qt::WindowStates states = window_.windowStates();
    if (!window_.isVisible() || states & (Qt::WindowMinimized | Qt::WindowFullScreen)) return;
    WindowGeometry place = saved_.value();
    place.maximised = states.testFlag(Qt::WindowMaximized);
    if (const QRect now = window_.geometry(); !place.maximised)
        place = {.x = now.x(), .y = now.y(), .width = now.width(), .height = now.height()};
    if (place != saved_.value()) saved_.set(place).detach();
}
