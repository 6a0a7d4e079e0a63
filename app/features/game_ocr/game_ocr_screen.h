#pragma once
#include "domain/text/letters.h"
#include "features/game_ocr/profiles/game_profile_controller.h"
#include "features/game_ocr/words/game_vocabulary_controller.h"
#include "game_ocr_controller.h"
#include "game_ocr_status.h"

class AiSetup;

struct GameOcrScreenState {
    VALUE(GameOcrScreenState)
    QML_VALUE_TYPE(gameOcrScreenState)
    FIELD(int, note) = GameNote::None;        // about the recognition
    FIELD(int, wordsNote) = GameNote::Ready;  // about the words, or why there are none
    FIELD(bool, unregisteredFirst) = true;
    FIELD(bool, showsRegions) = true;  // text of each region of a profile
    FIELD(bool, isLive) = false;       // continuous recognition is running
    FIELD(bool, isLocked) = false;     // while a request of the user is running

    // The learner's language model
    FIELD(QString, provider);  // and the company behind it
    FIELD(QString, vendor);
    FIELD(bool, canTranslate) = false;  // API key and consent exist
    FIELD(bool, translates) = false;
    FIELD(QString, translator);  // name of the model
    FIELD(bool, canRead) = false;
    FIELD(bool, reads) = false;  // used for the recognition instead of this device
    FIELD(QString, reader);
    FIELD(bool, isAsked) = false;        // the user is waiting for the model's reply
    FIELD(bool, isRecognizing) = false;  // continuously
    // why the model can't recognize the current image
    FIELD(int, askBlock) = GameNote::None;
};

/// The page for reading game text.
class GameOcrScreen : public ViewModel {
    VIEW_MODEL(GameOcrScreenState)
    Q_PROPERTY(GameOcrController *scan READ scan CONSTANT FINAL)
    Q_PROPERTY(GameVocabularyController *vocabulary READ vocabulary CONSTANT FINAL)
    Q_PROPERTY(GameProfileController *profiles READ profiles CONSTANT FINAL)
    Q_PROPERTY(AnySetting *wordOrder READ wordOrder CONSTANT FINAL)
public:
    /// Looks up `term` if there is one.
    GameOcrScreen(Session &session, const QString &term);
    ~GameOcrScreen() override { vocabulary_.textFilter().hold(false); }
    GameOcrController *scan() { return &scan_; }
    GameVocabularyController *vocabulary() { return &vocabulary_; }
    GameProfileController *profiles() { return &profiles_; }
    AnySetting *wordOrder() { return &settings_.wordOrder; }

    Q_INVOKABLE int lettersIn(const QString &text) const { return letterCount(text); }
    Q_INVOKABLE void analyze(const QString &text) { vocabulary_.textFilter().prefer(text); }
    Q_INVOKABLE void correct(const QString &text) { vocabulary_.textFilter().correct(text); }
    /// Other results for the same line no longer replace the text.
    Q_INVOKABLE void keepEdit() { vocabulary_.textFilter().keepEdit(); }
    /// Delays new text while the learner edits.
    Q_INVOKABLE void hold(bool writing) { vocabulary_.textFilter().hold(writing); }
    /// Stops the recognition and deletes its results.
    Q_INVOKABLE void clear() { scan_.reset(); }
    /// Starts or stops continuous recognition with the selected method.
    Q_INVOKABLE void toggleRecognition();
    Q_INVOKABLE void setTranslating(bool on) {
        vocabulary_.translation().setOn(on);
        read();
    }
    Q_INVOKABLE void setReadByAssistant(bool on);
    /// Sends the last image to the language model, after confirmation.
    Q_INVOKABLE void readWithAssistant() { askAssistant().detach(); }
    /// Doesn't wait until the image has stopped changing.
    Q_INVOKABLE void readNow();
    Q_INVOKABLE void showRegions(bool shown) { settings_.showRegionResults.set(shown).detach(); }
    Q_INVOKABLE void setUnregisteredFirst(bool first) {
        settings_.unregisteredFirst.set(first).detach();
    }

private:
    void read();
    GameOcrStatus status() const;
    Task<> askAssistant();
    Session &session_;
    const AiSetup &setup_;
    GameOcrSettings &settings_;
    GameVocabularyController &vocabulary_;
    GameProfileController &profiles_;
    GameOcrController scan_;
};
