/*
 * Connects the overlay's host with the application for as long as the learner is signed in. The
 * constructor opens the bridge for the user and sends language and theme, which `configure`
 * repeats whenever either changes. Commands from the host go to `execute`, and a chosen term opens
 * its page.
 */
#include "desktop_game_events.h"
#include "config/settings.h"
#include "core/router.h"
#include "session.h"
#include "ui.h"

DesktopGameEvents::DesktopGameEvents(Session &session)
    : session_(session),
      bridge_(session.service<GameOcrBridge>()),
      vocabulary_(session.service<GameVocabularyController>()),
      profiles_(session.service<GameProfileController>()) {
    for (const AnySetting *look : std::initializer_list<AnySetting *>{
             &session.settings.language, &session.settings.themeMode})
        connect(look, &AnySetting::changed, this, &DesktopGameEvents::configure);
    connect(&bridge_, &GameOcrBridge::termChosen, this,
        [this](const GameOcrTerm &chosen) { session_.ui.router.go("/game-ocr", chosen.term); });
    connect(&bridge_, &GameOcrBridge::commanded, this, &DesktopGameEvents::execute);
    connect(&session, &Session::suspended, this, [this] {
        bridge_.reset();
        profiles_.notifyHost();  // keeps the profile selected for the next sign-in
    });
    bridge_.open(session.userId);
    configure();
}

/// Deletes the recognized text at the sign-out.
DesktopGameEvents::~DesktopGameEvents() { bridge_.reset(); }

void DesktopGameEvents::configure() {
    const auto theme = session_.settings.themeMode.value();
    bridge_.configure({.locale = languageCode(session_.settings.language.value()),
        .theme = theme == ThemeMode::Dark ? "dark"
            : theme == ThemeMode::Light   ? "light"
                                          : "system"});
}

/// Handles the commands of the overlay and the shortcuts while the application controls the
/// recognition.
void DesktopGameEvents::execute(const GameProfileCommand &command) {
    // An active profile takes all commands; otherwise they go to the assistant of the vocabulary,
    // where "once" does nothing. An action other than "stop" and "once" counts as a start.
    const bool stops = command.action == "stop";
    if (profiles_.isActive())
        stops                          ? profiles_.stop()
            : command.action == "once" ? profiles_.readOnce()
                                       : profiles_.start();
    else if (command.action != "once")
        stops ? vocabulary_.assistant().stop() : vocabulary_.assistant().start();
}

// The result isn't needed: the constructor makes all the connections.
void beginGameOcr(Session &session) { session.service<DesktopGameEvents>(); }
