#pragma once
#include "features/game_ocr/profiles/game_profile_controller.h"
#include "features/game_ocr/words/game_vocabulary_controller.h"

/// Processes the events of the host independently of pages: looks up words, synchronizes language
/// and theme, and opens the page for a term from another window.
class DesktopGameEvents : public QObject {
public:
    explicit DesktopGameEvents(Session &session);
    ~DesktopGameEvents() override;

private:
    void configure();
    void execute(const GameProfileCommand &command);
    Session &session_;
    GameOcrBridge &bridge_;
    GameVocabularyController &vocabulary_;
    GameProfileController &profiles_;
};
