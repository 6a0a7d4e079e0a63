#pragma once
#include "domain/text/letters.h"
#include "game_ocr_controller.h"
#include "game_reading_status.h"
#include "game_profile_controller.h"
#include "game_vocabulary_controller.h"

struct GameOcrScreenState {
    VALUE(GameOcrScreenState)
    QML_VALUE_TYPE(gameOcrScreenState)
    FIELD(int, note) = GameNote::None;        // about the reading
    FIELD(int, wordsNote) = GameNote::Ready;  // about its words, or why there are none
    FIELD(bool, unregisteredFirst) = true;
    FIELD(bool, showsRegions) = true;  // what each region of a profile says
    FIELD(bool, isLive) = false;       // the game is read continuously
    FIELD(bool, isLocked) = false;     // until a request of the user has finished

    // The learner's assistant
    FIELD(QString, provider);  // and its company
    FIELD(QString, vendor);
    FIELD(bool, canTranslate) = false;  // there is a key, and the learner has agreed
    FIELD(bool, translates) = false;
    FIELD(QString, translator);  // the model
    FIELD(bool, canRead) = false;
    FIELD(bool, reads) = false;  // it reads the screen instead of this device
    FIELD(QString, reader);
    FIELD(bool, isAsked) = false;    // the user waits for its answer
    FIELD(bool, isReading) = false;  // again and again
    // why it can't be asked to read the current picture
    FIELD(int, askBlock) = GameNote::None;
};

/// The page on which the learner reads what a game says.
class GameOcrScreen : public ViewModel {
    VIEW_MODEL(GameOcrScreenState)
    Q_PROPERTY(GameOcrController *scan READ scan CONSTANT FINAL)
    Q_PROPERTY(GameVocabularyController *vocabulary READ vocabulary CONSTANT FINAL)
    Q_PROPERTY(GameProfileController *profiles READ profiles CONSTANT FINAL)
    Q_PROPERTY(AnySetting *wordOrder READ wordOrder CONSTANT FINAL)
public:
    /// A term that came with the learner is looked up at once.
    GameOcrScreen(Session &session, const QString &term);
    ~GameOcrScreen() override { vocabulary_.textFilter().hold(false); }
    GameOcrController *scan() { return &scan_; }
    GameVocabularyController *vocabulary() { return &vocabulary_; }
    GameProfileController *profiles() { return &profiles_; }
    AnySetting *wordOrder() { return &settings_.wordOrder; }

    Q_INVOKABLE int lettersIn(const QString &text) const { return letterCount(text); }
    Q_INVOKABLE void analyze(const QString &text) { vocabulary_.textFilter().prefer(text); }
    /// The learner writes in the text: newer ones wait.
    Q_INVOKABLE void hold(bool writing) { vocabulary_.textFilter().hold(writing); }
    /// Stops the reading and forgets what was read.
    Q_INVOKABLE void clear() { scan_.reset(); }
    /// Reads again and again, or ends that: this device or the assistant, as the learner chose.
    Q_INVOKABLE void toggleReading();
    Q_INVOKABLE void setTranslating(bool on) {
        vocabulary_.translation().setOn(on);
        read();
    }
    Q_INVOKABLE void setReadByAssistant(bool on);
    /// Has the assistant read the picture that was read last, if the learner agrees to send it.
    Q_INVOKABLE void readWithAssistant() { askAssistant().start(); }
    /// Doesn't wait until the picture rests.
    Q_INVOKABLE void readNow();
    Q_INVOKABLE void showRegions(bool shown) { settings_.showRegionResults.set(shown).start(); }
    Q_INVOKABLE void setUnregisteredFirst(bool first) {
        settings_.unregisteredFirst.set(first).start();
    }

private:
    void read();
    int note() const;
    int wordsNote() const;
    GameReadingStatus status() const;
    Task<> askAssistant();
    Session &session_;
    GameReadingSettings &settings_;
    GameVocabularyController &vocabulary_;
    GameProfileController &profiles_;
    GameOcrController scan_;
};
