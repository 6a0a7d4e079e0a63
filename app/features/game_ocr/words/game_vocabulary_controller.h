#pragma once
#include "game_ai_reading.h"
#include "game_books.h"
#include "game_hearing.h"
#include "game_reading_settings.h"
#include "game_translation.h"
#include "game_vocabulary.h"
#include "game_word_keeping.h"
#include "game_word_lookup.h"

/// The words of what a game says: tells every window how they stand, and does what the learner
/// wants with them in any.
class GameVocabularyController : public GameVocabulary {
    HANDED_TO_QML
public:
    explicit GameVocabularyController(Session &session);
    GameHearing &hearing() { return hearing_; }
    GameTranslation &translation() { return translation_; }
    GameAiReading &assistant() { return assistant_; }

private:
    void clear();
    void follow(const QString &code);
    void perform(const GameWordAction &action) override;
    void publish();
    void tellSoon();
    void tell();

    GameOcrBridge &bridge_;
    GameReadingSettings &settings_;
    GameTranslation translation_;
    GameAiReading assistant_;
    GameWordLookup lookup_;
    GameHearing hearing_{assistant_, lookup_};
    GameWordKeeping keeping_;
    GameBooks books_;
    QString code_ = "ready";  // what was told last of the words
    bool isTelling_ = false;
};
