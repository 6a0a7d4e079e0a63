#pragma once
#include "region_answers.h"

class GameVocabularyController;

/// Recognizes the regions of a profile while its game runs. This device reads each image, which is
/// free and fast, so that the texts belong to what the game shows. The learner's language model
/// improves them if it answers while they are still shown.
class RegionOcr : public QObject {
    Q_OBJECT
public:
    RegionOcr(
        Session &session, GameProfileBridge &host, CaptureLog &log, RegionAssistant &assistant);
    ~RegionOcr() override;
    /// Switches to another profile.
    void choose(const std::optional<CaptureProfile> &profile);

    /// Recognizes the regions until `stop`, or `once`.
    void start(CaptureMode mode);
    void stop();
    bool isRunning() const { return running_; }
    /// Recognizes the current images of these regions with the language model.
    /// The previous texts stay until then.
    void readWithAssistant(const QList<CaptureRegion> &regions);

    /// The current error code, or empty.
    QString code() const;
    /// The current lines by region ID, complete with their speaker.
    const QMap<QString, OcrObservation> &results() const { return lines_.shown; }
    /// Whether the region has a result, which may be empty.
    bool isRead(const QString &regionId) const;

signals:
    void changed();

private:
    struct Scene {
        RegionLines::News news;
        std::exception_ptr failure = {};
    };

    bool isTextIncomplete() const;
    Task<> read(Run run);
    Task<QList<RegionPicture>> captureAtRest(Run run);
    Task<> readWhatStoodWhileLoading(Run run);
    Task<> awaitChange(Run run, std::chrono::milliseconds time);
    Task<> readScene(Run run);
    Task<Scene> lookAgain(Run run, Scene scene);
    void countUnconfirmed(RegionLines::News &news);
    Task<> recordPast(Run run, RegionLines::News news, QList<RegionPicture> now);
    Task<Scene> recognize(Run run);
    Task<LineFollower::News> recognizeRegion(Run run, CaptureRegion region);
    Task<> readAllWithAssistant(Run run, QList<CaptureRegion> regions);
    void end(const QString &code);
    Task<> close(QString runId);
    void publish(bool isNews);

    GameVocabularyController &vocabulary_;
    CaptureLog &log_;
    RegionAssistant &assistant_;
    RegionRun run_;
    RegionCapture capture_;
    RegionLines lines_{run_, capture_, log_};
    RegionAnswers answers_{run_, capture_, lines_, log_, assistant_};

    LatestOnly runs_;
    bool running_ = false;
    bool awaitsScene_ = false;  // a request of the learner does
    bool isNamed_ = false;      // a speaker's name, or a short answer, was new in the last scene
    QString code_;
};
