#pragma once
#include "core/task.h"
#include "domain/game_ocr/game_messages.h"
#include "text_corrections.h"

class GameAiOcr;
class GameWordLookup;

/// Decides which texts are looked up: new ones, but not repeated results of the same line, nor
/// those that would replace the learner's edits.
class GameTextFilter : public QObject {
    Q_OBJECT
public:
    GameTextFilter(GameAiOcr &assistant, GameWordLookup &words);
    void take(const GameOcrResult &result);
    /// For text of a game profile.
    void takeFromProfile(const QString &text);
    void lookUp(const QString &text, bool again = false);
    /// Text entered or selected by the learner. It stays until the game shows another line.
    void prefer(const QString &text);
    /// The same for a corrected text. The corrections hold when the game shows it again.
    void correct(const QString &text);
    /// The same for an edit that isn't looked up yet.
    void keepEdit();
    /// Lets the next result replace the learner's text.
    void yield() { replaced_.clear(); }
    /// Delays new text while the learner edits.
    void hold(bool holding);
    void clear();
    /// Sequence number of the last accepted result.
    int sequence() const { return sequence_; }

signals:
    void preferred();

private:
    Task<> accept(Run run, GameOcrResult result);
    void takeFromAssistant(const QString &text);

    GameAiOcr &assistant_;
    GameWordLookup &words_;
    LatestOnly results_;
    int sequence_ = 0;
    // last texts of the host and of the language model
    QString heard_, readByAssistant_;
    TextCorrections corrections_;
    QString replaced_;        // the recognized line that the learner's text replaces
    bool mayBeNext_ = false;  // the text disappeared since, so that even a similar one is new
    bool holding_ = false;
    std::optional<GameOcrResult> held_;
};
