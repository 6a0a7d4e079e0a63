#include "game_overlay.h"
#include "core/lazy_library.h"
#include "core/waiting.h"
#include <QGuiApplication>
#include <QScreen>

void GameOverlay::show() {
    if (!content_) open();
    window_->show();
}

void GameOverlay::hide() {
    if (window_) window_->hide();
}

void GameOverlay::open() {
    window_ = std::make_unique<QQuickWindow>();
    // Bypasses the window manager, so that it stays above full-screen games and never takes the
    // focus.
    window_->setFlags(Qt::Tool | Qt::FramelessWindowHint | Qt::WindowDoesNotAcceptFocus |
        Qt::BypassWindowManagerHint);
    window_->setTitle("Quelta");
    window_->setColor(Qt::transparent);
    window_->setMinimumSize({420, 240});
    // at the top, since most games have their text at the bottom
    window_->setGeometry(
        QRect(120, 120, 640, 340).translated(window_->screen()->geometry().topLeft()));
    content_.reset(resolveFunction<QObject *(HostChannels &, QQuickWindow &)>(
        "game_ocr", "openGameOverlay")(channels_, *window_));
    pixelRatio_ = window_->devicePixelRatio();
    connect(window_.get(), &QWindow::visibleChanged, this, &GameOverlay::changed);
    const auto moved = [this] { fitToScreen(moves_.start()).detach(); };
    connect(window_.get(), &QWindow::xChanged, this, moved);
    connect(window_.get(), &QWindow::yChanged, this, moved);
    connect(qGuiApp, &QGuiApplication::screenRemoved, this, moved);
    const auto follow = [this, moved](const QScreen *screen) {
        connect(screen, &QScreen::geometryChanged, this, [this, moved] {
            isScreenResized_ = true;
            moved();
        });
    };
    for (const QScreen *screen : QGuiApplication::screens()) follow(screen);
    connect(qGuiApp, &QGuiApplication::screenAdded, this, follow);
    for (const auto resized : {&QWindow::widthChanged, &QWindow::heightChanged})
        connect(window_.get(), resized, this, &GameOverlay::cutCorners);
    compositor_.reset(resolveFunction<Compositor *(const Compositor::Callback &)>(
        "system_screen", "followCompositor")([this](bool isActive) {
        isComposited_ = isActive;
        cutCorners();
    }));
}

/// Adapts the window after a change of screens. Qt would keep its size in physical pixels, which is
/// too small on a high-DPI screen.
Task<> GameOverlay::fitToScreen(Run) {
    co_await pause(*this, std::chrono::milliseconds(200));  // debounce
    const QRect screen = window_->screen()->geometry();
    const double ratio = window_->devicePixelRatio(), before = std::exchange(pixelRatio_, ratio);
    if (!std::exchange(isScreenResized_, false) && ratio == before &&
        screen.intersects(window_->geometry()))
        co_return;
    const QSize size = (window_->size() * ratio / before).boundedTo(screen.size());
    const QRect room(screen.topLeft(), (screen.size() - size + QSize(1, 1)).expandedTo({1, 1}));
    window_->setGeometry({{std::clamp(window_->x(), room.left(), room.right()),
                              std::clamp(window_->y(), room.top(), room.bottom())},
        size});
    cutCorners();
}

/// Without a compositor the transparent corners would be black, so a mask removes them. With one,
/// transparency is smoother.
void GameOverlay::cutCorners() {
    const int radius = 12, width = window_->width(), height = window_->height();
    QRegion shape(0, radius, width, height - 2 * radius);
    for (int row = 0; row < radius; ++row) {
        const int cut =
            int(std::ceil(radius - std::sqrt(radius * radius - std::pow(radius - row - 0.5, 2))));
        for (const int y : {row, height - 1 - row}) shape += QRect(cut, y, width - 2 * cut, 1);
    }
    window_->setMask(isComposited_ ? QRegion() : shape);
}
