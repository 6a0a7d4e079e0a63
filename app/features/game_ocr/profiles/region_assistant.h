#pragma once
#include "capture_log.h"
#include "game_ai_ocr_recognizer.h"

class GameAiReading;

/// Has the learner's assistant read pictures of a game. Each costs the learner money: one is read
/// at a time, and a single other one waits, the newest. What the learner asked for comes before
/// what is asked by itself.
class RegionAssistant : public QObject {
    Q_OBJECT
public:
    RegionAssistant(Session &session, CaptureLog &log);

    /// Whether it reads without being told to each time. Who refuses the learner's key isn't asked
    /// again until there is another one.
    bool readsByItself() const;
    /// The same for a region that the learner has given to a certain provider.
    bool readsByItself(const CaptureRegion &region) const;
    bool isAsking() const { return asked_ != nullptr; }
    /// Why the last picture wasn't read, or nothing.
    QString code() const { return code_; }

    /// What it has answered about the same pixels.
    std::optional<GameProfileAiAttempt> known(const OcrObservation &line) const;
    /// What the picture of a line says, or nothing if the assistant doesn't tell. By itself it
    /// reads no picture twice.
    Task<std::optional<QString>> read(OcrObservation line, QByteArray picture, bool byItself);
    /// Takes all questions back: whoever waits for an answer ends.
    void stop();
    /// The learner begins anew, so what went wrong is over.
    void reset();

signals:
    void changed();

private:
    struct Question {
        GameProfileAiAttempt attempt;
        QString runId;
        QByteArray picture;
        std::shared_ptr<Promise<std::optional<QString>>> answer =
            std::make_shared<Promise<std::optional<QString>>>();
    };
    GameProfileAiAttempt attemptFor(const OcrObservation &line, bool byItself) const;
    Task<> ask(Run run, Question question);
    void keepWaiting(Question question);
    Task<> note(QString runId, GameProfileAiAttempt attempt, bool reused = false);
    void check();

    Session &session_;
    CaptureLog &log_;
    const GameAiReading &access_;
    GameAiOcrRecognizer assistant_;
    LatestOnly runs_;
    std::unique_ptr<ScopedStopSource> asked_;
    std::optional<Question> waiting_;
    QString reader_, refusing_;  // who is asked now, and who has refused the key
    QString code_;
};
