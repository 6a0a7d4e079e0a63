#pragma once
#include "domain/game_ocr/game_messages.h"
#include "native/host_channels.h"

class Session;

/// The host's text recognition for an instance of the application: commands and events.
class GameOcrBridge : public QObject {
    Q_OBJECT
public:
    explicit GameOcrBridge(HostChannels &host);
    explicit GameOcrBridge(Session &session);
    Task<QVariant> ask(QString method, QVariantMap arguments = {}) {
        return host_.invoke("quelta/game-ocr", method, arguments);
    }
    /// Loads the recognition, so that the first lines needn't wait for it.
    Task<> prepare() { return send("prepare", {}); }
    void configure(const GameOcrLook &look);
    /// Gives the host the learner, who has a screen area of their own.
    void open(const QString &learner) { send("openSession", {{"learner", learner}}).detach(); }
    /// Deletes all results and hides the overlay.
    void reset() { send("resetSession", {}).detach(); }
    /// Whether the application uses a language model for the recognition, and whether it is
    /// running.
    void configureLiveAi(bool enabled, bool running) {
        send("configureLiveAi", {{"enabled", enabled}, {"running", running}}).detach();
    }
    /// Whether a profile is active, and whether it is running.
    void configureProfileCapture(bool active, bool running) {
        send("configureProfileCapture", {{"active", active}, {"running", running}}).detach();
    }
    void publish(const GameVocabularySnapshot &vocabulary);
    void act(const GameWordAction &action);

    // The latest events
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
    void handle(const QVariantMap &event);
    Task<> send(QString method, QVariantMap arguments);
    HostChannels &host_;
};
