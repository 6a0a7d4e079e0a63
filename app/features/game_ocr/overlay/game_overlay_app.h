#pragma once
#include "core/app_engine.h"
#include "core/nav.h"
#include "features/game_ocr/game_ocr_controller.h"
#include "features/game_ocr/words/game_vocabulary.h"
#include "kit.h"
#include "l10n/texts.h"
#include "native/system_appearance.h"
#include <QQuickWindow>

/// Mirrors the words of the main window, which also executes all actions.
class GameOverlayWords : public GameVocabulary {
    Q_OBJECT
public:
    explicit GameOverlayWords(GameOcrBridge &bridge);

private:
    void take(const GameVocabularySnapshot &next);
    void perform(const GameWordAction &action) override { bridge_.act(action); }
    GameOcrBridge &bridge_;
};

/// The page of the overlay, a small window above the game.
class GameOverlayScreen : public ViewModel {
    QML_CREATED_IN_CPP
    Q_PROPERTY(GameOcrController *scan READ scan CONSTANT FINAL)
    Q_PROPERTY(GameVocabulary *vocabulary READ vocabulary CONSTANT FINAL)
public:
    explicit GameOverlayScreen(GameOcrBridge &bridge)
        : ViewModel(Ready), scan_(bridge), words_(bridge) {}
    GameOcrController *scan() { return &scan_; }
    GameVocabulary *vocabulary() { return &words_; }

private:
    GameOcrController scan_;
    GameOverlayWords words_;
};

/// The application instance of the overlay. It has no session and no server: all data comes from
/// the host.
class GameOverlayApp : public QObject {
public:
    GameOverlayApp(HostChannels &host, QQuickWindow &window);
    ~GameOverlayApp() override { router_.closeAll(); }

private:
    void take(const GameOcrLook &look);
    AppEngine engine_;
    Texts texts_;
    Kit kit_{engine_};
    SystemAppearance desktop_;
    GameOcrBridge bridge_;
    GameOverlayScreen screen_{bridge_};
    Router router_{engine_};
    std::unique_ptr<QQuickItem> view_;
};
