#include "game_overlay_app.h"

GameOverlayWords::GameOverlayWords(GameOcrBridge &bridge) : bridge_(bridge) {
    connect(&bridge, &GameOcrBridge::vocabularyChanged, this, &GameOverlayWords::take);
    connect(&bridge, &GameOcrBridge::read, this, [this](const GameOcrResult &result) {
        if (result.code == "session_cleared") show({}, {});
    });
    take(bridge.vocabulary);
}

void GameOverlayWords::take(const GameVocabularySnapshot &next) {
    if (next.revision >= state().revision) show(next, next.rows);
}

GameOverlayApp::GameOverlayApp(HostChannels &host, QQuickWindow &window) : bridge_(host) {
    engine_.provide(router_);
    engine_.provide(texts_);
    kit_.follow(desktop_);
    connect(&bridge_, &GameOcrBridge::lookChanged, this, &GameOverlayApp::take);
    take(bridge_.look);
    router_.root()
        ->push(std::make_unique<Page>(engine_, "GameOcr/GameOverlayPage", QVariantMap(),
            Page::Above, Location{"overlay"}, screen_))
        .detach();
    view_ = createItem(engine_, "GameOcr/GameOverlayView", {});
    view_->setParentItem(window.contentItem());
    connect(&window, &QWindow::visibleChanged, this, [this](bool visible) {
        while (!visible && router_.root()->depth() > 1) router_.pop();
    });
}

void GameOverlayApp::take(const GameOcrLook &look) {
    texts_.setLocale(look.locale == "en" ? AppLocale::en : AppLocale::ko);
    kit_.appearance.setMode(look.theme == "dark" ? Appearance::Dark
            : look.theme == "light"              ? Appearance::Light
                                                 : Appearance::System);
}

extern "C" Q_DECL_EXPORT QObject *openGameOverlay(HostChannels &host, QQuickWindow &window) {
    return new GameOverlayApp(host, window);
}
