#include "game_overlay.h"
#include "core/late_library.h"
#include <QPainterPath>

void GameOverlay::show() {
    if (!content_) open();
    window_->show();
}

void GameOverlay::hide() {
    if (window_) window_->hide();
}

void GameOverlay::open() {
    window_ = std::make_unique<QQuickWindow>();
    // Above games that fill the screen, too, and it never takes the keys from them: the window manager doesn't know it.
    window_->setFlags(Qt::Tool | Qt::FramelessWindowHint | Qt::WindowDoesNotAcceptFocus | Qt::BypassWindowManagerHint);
    window_->setTitle("Quelta");
    window_->setColor(Qt::transparent);
    window_->setMinimumSize({420, 240});
    window_->setGeometry(120, 120, 640, 340);  // most games have their text below
    content_.reset(functionOf<QObject *(HostChannels &, QQuickWindow &)>("game_ocr", "openGameOverlay")(channels_, *window_));
    connect(window_.get(), &QWindow::visibleChanged, this, &GameOverlay::changed);
    for (const auto resized : {&QWindow::widthChanged, &QWindow::heightChanged}) connect(window_.get(), resized, this, &GameOverlay::cutCorners);
    compositor_.reset(functionOf<Compositor *(const Compositor::Tell &)>("x11_screen", "followCompositor")([this](bool isThere) {
        isComposited_ = isThere;
        cutCorners();
    }));
}

/// Without a compositor the transparent corners of the page would be black. With one they are smoother than any cut.
void GameOverlay::cutCorners() {
    const int radius = 12;
    QPainterPath shape;
    shape.addRoundedRect(QRect({}, window_->size()), radius, radius);
    window_->setMask(isComposited_ ? QRegion() : QRegion(shape.toFillPolygon().toPolygon()));
}
