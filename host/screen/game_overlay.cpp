#include "game_overlay.h"
#include "core/late_library.h"

void GameOverlay::show() {
    if (!window_) {
        window_ = std::make_unique<QQuickWindow>();
        // Above games that fill the screen, too, and it never takes the keys from them: the window manager doesn't know it.
        window_->setFlags(Qt::Tool | Qt::FramelessWindowHint | Qt::WindowDoesNotAcceptFocus | Qt::BypassWindowManagerHint);
        window_->setTitle("Quelta");
        window_->setColor(Qt::transparent);
        window_->setMinimumSize({420, 240});
        window_->setGeometry(120, 120, 640, 340);  // most games have their text below
        content_.reset(functionOf<QObject *(HostChannels &, QQuickWindow &)>("game_ocr", "openGameOverlay")(channels_, *window_));
        connect(window_.get(), &QWindow::visibleChanged, this, &GameOverlay::changed);
    }
    window_->show();
}

void GameOverlay::hide() {
    if (window_) window_->hide();
}
