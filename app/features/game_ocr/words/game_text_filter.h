#pragma once
#include "core/task.h"
#include "domain/game_ocr/game_messages.h"

class GameAiReading;
class GameWordLookup;

/// Decides which texts of a game have their words looked up: each new one, but neither what stands
/// there still nor what would undo the learner's own.
class GameTextFilter : public QObject {
    Q_OBJECT
public:
    GameTextFilter(GameAiReading &assistant, GameWordLookup &words);
    void take(const GameOcrResult &result);
    /// A text that was read with a profile.
    void takeFromProfile(const QString &text);
    void lookUp(const QString &text, bool again = false);
    /// What the learner has written or chosen stands until the game says something else.
    void prefer(const QString &text);
    /// Any other reading of the line may take its place again.
    void yield() { replaced_.clear(); }
    /// While the learner mends the text, newer ones wait.
    void hold(bool holding);
    void clear();
    /// The number of the result that was taken last.
    int sequence() const { return sequence_; }

signals:
    void preferred();

private:
    Task<> hear(Run run, GameOcrResult result);
    void takeFromAssistant(const QString &text);

    GameAiReading &assistant_;
    GameWordLookup &words_;
    LatestOnly results_;
    int sequence_ = 0;
    // those of the screen and of the assistant that were taken last
    QString heard_, readByAssistant_;
    QString replaced_;        // the line of the game that the learner's own text stands for
    bool mayBeNext_ = false;  // there was nothing since: what hardly differs from it is another one
    bool holding_ = false;
    std::optional<GameOcrResult> held_;
};
