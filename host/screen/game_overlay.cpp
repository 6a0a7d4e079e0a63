#include "game_overlay.h"
#include "core/lazy_library.h"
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
    // Above games that fill the screen, too, and it never takes the keys from them: the window
    // manager doesn't know it.
    window_->setFlags(Qt::Tool | Qt::FramelessWindowHint | Qt::WindowDoesNotAcceptFocus |
        Qt::BypassWindowManagerHint);
    window_->setTitle("Quelta");
    window_->setColor(Qt::transparent);
    window_->setMinimumSize({420, 240});
    // most games have their text below
    window_->setGeometry(
        QRect(120, 120, 640, 340).translated(window_->screen()->geometry().topLeft()));
    content_.reset(resolveFunction<QObject *(HostChannels &, QQuickWindow &)>(
        "game_ocr", "openGameOverlay")(channels_, *window_));
    fineness_ = window_->devicePixelRatio();
    connect(window_.get(), &QWindow::visibleChanged, this, &GameOverlay::changed);
    const auto moved = [this] { settle(moves_.start()).start(); };
    connect(window_.get(), &QWindow::xChanged, this, moved);
    connect(window_.get(), &QWindow::yChanged, this, moved);
    connect(qGuiApp, &QGuiApplication::screenRemoved, this, moved);
    for (const auto resized : {&QWindow::widthChanged, &QWindow::heightChanged})
        connect(window_.get(), resized, this, &GameOverlay::cutCorners);
    compositor_.reset(resolveFunction<Compositor *(const Compositor::Tell &)>(
        "system_screen", "followCompositor")([this](bool isThere) {
        isComposited_ = isThere;
        cutCorners();
    }));
}

/// Its screen may have gone. One with finer pixels would show as many of them as the one before,
/// and make it small.
Task<> GameOverlay::settle(Run) {
    co_await pause(*this, std::chrono::milliseconds(200));
    const QRect screen = window_->screen()->geometry();
    const double fineness = window_->devicePixelRatio(),
                 before = std::exchange(fineness_, fineness);
    if (fineness == before && screen.intersects(window_->geometry())) co_return;
    const QSize size = window_->size() * fineness / before;
    const QRect room(screen.topLeft(), (screen.size() - size + QSize(1, 1)).expandedTo({1, 1}));
    window_->setGeometry({{std::clamp(window_->x(), room.left(), room.right()),
                              std::clamp(window_->y(), room.top(), room.bottom())},
        size});
    cutCorners();
}

/// Without a compositor the transparent corners of the page would be black. With one they are
/// smoother than any cut.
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
