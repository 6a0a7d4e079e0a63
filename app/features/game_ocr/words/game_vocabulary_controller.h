#pragma once
#include "features/game_ocr/assistant/game_ai_ocr.h"
#include "features/game_ocr/assistant/game_translation.h"
#include "features/game_ocr/game_ocr_settings.h"
#include "game_books.h"
#include "game_text_filter.h"
#include "game_vocabulary.h"
#include "game_word_lookup.h"
#include "game_word_saver.h"

/// Manages the words of the recognized text: publishes them to all windows, and executes their
/// actions.
class GameVocabularyController : public GameVocabulary {
    QML_CREATED_IN_CPP
public:
    explicit GameVocabularyController(Session &session);
    GameTextFilter &textFilter() { return textFilter_; }
    GameTranslation &translation() { return translation_; }
    GameAiOcr &assistant() { return assistant_; }
    void clear();

private:
    void follow(const QString &code);
    void perform(const GameWordAction &action) override;
    void publish();
    void sendSoon();
    void send();

    GameOcrBridge &bridge_;
    GameOcrSettings &settings_;
    GameTranslation translation_;
    GameAiOcr assistant_;
    GameWordLookup lookup_;
    GameTextFilter textFilter_{assistant_, lookup_};
    GameWordSaver saver_;
    GameBooks books_;
    QString code_ = "ready";  // last status code of the words
    bool isSendPending_ = false;
};
