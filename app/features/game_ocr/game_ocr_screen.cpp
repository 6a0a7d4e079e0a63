#include "game_ocr_screen.h"
#include "session.h"

GameOcrScreen::GameOcrScreen(Session &session, const QString &term)
    : ViewModel(Ready), settings_(session.the<GameReadingSettings>()), vocabulary_(session.the<GameVocabularyController>()), scan_(session.the<GameOcrBridge>()) {
    for (const SettingSignal *setting : std::initializer_list<SettingSignal *>{&settings_.wordOrder, &settings_.unregisteredFirst})
        connect(setting, &SettingSignal::changed, this, &GameOcrScreen::read);
    read();
    if (!term.isEmpty()) vocabulary_.analyze(term);
}

void GameOcrScreen::read() {
    publish({.wordOrder = settings_.wordOrder.value() == GameWordOrder::Source ? "source" : "dictionary", .unregisteredFirst = settings_.unregisteredFirst.value()});
}
