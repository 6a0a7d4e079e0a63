#pragma once
#include "compositor.h"
#include "native/host_channels.h"
#include <QQuickWindow>

/// The overlay: a small window above the game with an application instance for a single page.
class GameOverlay : public QObject {
    Q_OBJECT
public:
    explicit GameOverlay(HostChannels &channels) : channels_(channels) {}
    void show();
    void hide();
    bool isVisible() const { return window_ && window_->isVisible(); }

signals:
    void changed();

private:
    void open();
    Task<> fitToScreen(Run run);
    void cutCorners();
    HostChannels &channels_;
    std::unique_ptr<QQuickWindow> window_;
    std::unique_ptr<QObject> content_;  // destroyed before its window
    std::unique_ptr<Compositor> compositor_;
    bool isComposited_ = true;
    double pixelRatio_ = 1;
    bool isScreenResized_ = false;
    LatestOnly moves_;
};
