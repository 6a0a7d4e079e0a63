#pragma once
#include "capture_log.h"
#include "core/scoped_stop_source.h"
#include "features/game_ocr/assistant/game_ai_ocr_recognizer.h"

class AiSetup;

/// Recognizes regions with the learner's language model. Since requests cost money, one runs at a
/// time, and only the latest other image of each region is queued. Manual requests take precedence
/// over automatic ones, which also wait while the provider refuses too many.
class RegionAssistant : public QObject {
    Q_OBJECT
public:
    RegionAssistant(Session &session, CaptureLog &log);

    /// Whether automatic requests are possible. Disabled after the provider has rejected the API
    /// key, until that changes.
    bool canReadAutomatically() const;
    /// The same for a region with a certain provider.
    bool canReadAutomatically(const CaptureRegion &region) const;
    bool isAsking() const { return asked_ != nullptr; }
    /// Error code of the last request, or empty.
    QString code() const { return code_; }

    /// A previous result for the same pixels.
    std::optional<GameProfileAiAttempt> known(const OcrObservation &line) const;
    /// Recognizes the image of a line. Returns nothing on failure. Automatic requests never repeat
    /// an image, and manual ones only after its answer.
    Task<std::optional<QString>> read(OcrObservation line, QByteArray picture, bool automatic);
    /// Cancels all requests.
    void stop();
    /// Clears the error at a new start.
    void reset();

signals:
    void changed();

private:
    /// What is sent first comes last.
    enum Rank { Scenery, Text, Manual };
    struct Question {
        GameProfileAiAttempt attempt;
        OcrObservation line;
        Rank rank;
        QByteArray picture;
        std::shared_ptr<Promise<std::optional<QString>>> answer =
            std::make_shared<Promise<std::optional<QString>>>();
    };
    GameProfileAiAttempt attemptFor(const OcrObservation &line, bool automatic) const;
    Rank rankOf(const OcrObservation &line, bool automatic) const;
    /// Adds an answer for the same pixels to a line.
    Task<std::optional<QString>> reuse(OcrObservation line, GameProfileAiAttempt answer);
    Task<> ask(Run run, Question question);
    /// Finds the question that waits for the same region.
    QList<Question>::iterator waitingFor(const Question &question);
    void enqueue(Question question);
    void sendNext();
    Task<> note(QString runId, GameProfileAiAttempt attempt, bool reused = false);
    void check();

    Session &session_;
    CaptureLog &log_;
    const AiSetup &setup_;
    GameAiOcrRecognizer assistant_;
    LatestOnly runs_;
    std::unique_ptr<ScopedStopSource> asked_;
    QList<Question> waiting_;      // by rank, the next one last
    QString reader_, rejectedBy_;  // current provider, and the one that has rejected the API key
    QString code_;
};
