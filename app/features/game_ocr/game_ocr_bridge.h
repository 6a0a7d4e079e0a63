#pragma once
#include "domain/game_ocr/game_messages.h"
#include "native/host_channels.h"

class Session;

/// What the host does with the screen for an instance of the application, and what it tells of it.
class GameOcrBridge : public QObject {
    Q_OBJECT
public:
    explicit GameOcrBridge(HostChannels &host);
    explicit GameOcrBridge(Session &session);
    Task<QVariant> ask(QString method, QVariantMap arguments = {}) {
        return host_.invoke("quelta/game-ocr", method, arguments);
    }
    Task<QVariant> start() { return ask("start", {{"intervalMs", 750}}); }
    void configure(const GameOcrLook &look);
    /// Forgets all that was read, and hides the window above the game.
    void reset() { send("resetSession", {}).start(); }
    /// Whether the application reads by itself, and is at it.
    void configureLiveAi(bool enabled, bool running) {
        send("configureLiveAi", {{"enabled", enabled}, {"running", running}}).start();
    }
    /// Whether a profile is chosen, and read with.
    void configureProfileCapture(bool active, bool running) {
        send("configureProfileCapture", {{"active", active}, {"running", running}}).start();
    }
    void publish(const GameVocabularySnapshot &vocabulary);
    void act(const GameWordAction &action);

    // What it told last
    GameOcrState state;
    GameOcrResult result;
    GameOcrLook look;
    GameVocabularySnapshot vocabulary;

signals:
    void stateChanged(const GameOcrState &state);
    void read(const GameOcrResult &result);
    void lookChanged(const GameOcrLook &look);
    void termChosen(const GameOcrTerm &term);
    void commanded(const GameProfileCommand &command);
    void vocabularyChanged(const GameVocabularySnapshot &vocabulary);
    void wordActed(const GameWordAction &action);

private:
    void hear(const QVariantMap &event);
    Task<> send(QString method, QVariantMap arguments);
    HostChannels &host_;
};
