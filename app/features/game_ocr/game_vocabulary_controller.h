#pragma once
#include "game_ai_reading.h"
#include "game_dictionary_repository.h"
#include "game_ocr_bridge.h"
#include "game_reading_settings.h"
#include "game_text_search.h"
#include "game_translation.h"
#include "game_vocabulary.h"

/// Turns the text that was read on the screen into words, keeps those that the learner chooses, and
/// tells every window of it.
class GameVocabularyController : public GameVocabulary {
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
public:
    explicit GameVocabularyController(Session &session);

    /// Looks the words of a text up, unless they are those that were looked up last.
    void analyze(const QString &text, bool again = false);
    /// What the learner has written or chosen stands until the game says something else.
    void prefer(const QString &text);
    /// A text that was read with a profile.
    void acceptProfileText(const QString &text) {
        take({.status = "ok",
            .text = text,
            .code = "recognized",
            .sequence = state().sequence,
            .source = "profile"});
    }
    /// While the learner mends the text, newer ones wait.
    void hold(bool holding);
    void clear();
    GameTranslation &translation() { return translation_; }
    GameAiReading &assistant() { return assistant_; }

signals:
    void preferred();

private:
    void take(const GameOcrResult &result);
    Task<> hear(Run run, GameOcrResult result);
    void perform(const GameWordAction &action) override;
    Task<> lookUp(Run run, QString text, bool isOther);
    Task<> findRegistered(Run run);
    Task<> save(QString id, QString bookId);
    Task<> finishSaving();
    QString stateOf(const QString &id) const;
    void chooseBook(const QString &id);
    Task<> loadBooks(Run run);
    void showWords(const GameTextLookup &found);
    void forget();
    void publish(auto edit);
    void tellSoon();
    void tell();

    Session &session_;
    GameOcrBridge &bridge_;
    GameDictionaryRepository dictionary_;
    GameReadingSettings &settings_;
    GameTranslation translation_;
    GameAiReading assistant_;
    Latest lookups_, bookLists_, results_;
    std::unique_ptr<GameTextSearch> search_;
    QString identity_;  // of the text that was looked up last
    // those of the screen and of the assistant that were taken last
    QString heard_, readByAssistant_;
    QString replaced_;               // the line of the game that the learner's own text stands for
    QList<GameVocabularyRow> rows_;  // in the order of the text
    // by row, of the last texts: a word may be kept when the game has gone on
    QList<QHash<QString, DictionaryResult>> entries_;
    QSet<QString> registered_;  // terms that the learner has
    // by row and wordbook: the word that it has become, or nothing until it is saved
    QMap<std::pair<QString, QString>, QString> kept_;
    QString saveFailure_;
    bool holding_ = false, isTelling_ = false;
    std::optional<GameOcrResult> held_;
};
