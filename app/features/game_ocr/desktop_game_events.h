#pragma once
#include "game_profile_controller.h"
#include "game_vocabulary_controller.h"

/// What goes on with the screen whatever page is open: the words are found, every window looks
/// alike, and a term that was chosen elsewhere leads to its page.
class DesktopGameEvents : public QObject {
public:
    explicit DesktopGameEvents(Session &session);
    ~DesktopGameEvents() override;

private:
    void configure();
    void obey(const GameProfileCommand &command);
    Session &session_;
    GameOcrBridge &bridge_;
    GameVocabularyController &vocabulary_;
    GameProfileController &profiles_;
};
