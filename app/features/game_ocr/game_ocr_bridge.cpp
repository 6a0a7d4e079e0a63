/*
 * Turns event maps from the host into typed signals and sends it commands whose channel failures
 * are dropped. The constructor connects the fields of the latest events before it subscribes. As
 * Qt calls direct slots in the order of connection, a field is already up to date when a later
 * listener hears the same signal.
 */
#include "game_ocr_bridge.h"
#include "core/message.h"
#include "session.h"

GameOcrBridge::GameOcrBridge(HostChannels &host) : host_(host) {
    connect(this, &GameOcrBridge::stateChanged, this, [this](auto &told) { state = told; });
    connect(this, &GameOcrBridge::read, this, [this](auto &told) { result = told; });
    connect(this, &GameOcrBridge::lookChanged, this, [this](auto &told) { look = told; });
    connect(
        this, &GameOcrBridge::vocabularyChanged, this, [this](auto &told) { vocabulary = told; });
    host_.subscribe(
        "quelta/game-ocr/events", *this, [this](const QVariantMap &event) { handle(event); });
}

GameOcrBridge::GameOcrBridge(Session &session) : GameOcrBridge(*session.platform.host) {}

void GameOcrBridge::handle(const QVariantMap &event) {
    const auto pass = [&]<class T>(void (GameOcrBridge::*signal)(const T &)) {
        // The event is tried as each type in turn, and a signal goes out only where `fromEvent`
        // yields a value.
        if (const auto value = fromEvent<T>(event)) emit(this->*signal)(*value);
    };
    pass(&GameOcrBridge::stateChanged);
    pass(&GameOcrBridge::read);
    pass(&GameOcrBridge::lookChanged);
    pass(&GameOcrBridge::termChosen);
    pass(&GameOcrBridge::commanded);
    pass(&GameOcrBridge::vocabularyChanged);
    pass(&GameOcrBridge::wordActed);
}

void GameOcrBridge::configure(const GameOcrLook &look) {
    send("configure", toMessage(look).toMap()).detach();
}
void GameOcrBridge::publish(const GameVocabularySnapshot &vocabulary) {
    send("publishVocabulary", toEvent(vocabulary)).detach();
}
void GameOcrBridge::act(const GameWordAction &action) {
    send("vocabularyAction", toMessage(action).toMap()).detach();
}

/// The result is ignored, since the host reports its new state as an event.
Task<> GameOcrBridge::send(QString method, QVariantMap arguments) {
    // Callers detach this task, so a refusal by the channel ends here; other exceptions are not
    // caught.
    try {
        co_await ask(method, arguments);
    } catch (const ChannelFailure &) {}
}
