#pragma once
#include "region_assistant.h"
#include "region_capture.h"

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
    const QMap<QString, OcrObservation> &results() const { return shown_; }
    /// Whether the region has a result, which may be empty.
    bool isRead(const QString &regionId) const;

signals:
    void changed();

private:
    struct Scene {
        QMap<QString, LineFollower::News> news;  // by region ID
        std::exception_ptr failure = {};
    };

    bool isTextIncomplete() const;
    Task<> read(Run run);
    Task<QList<RegionPicture>> captureAtRest(Run run);
    Task<> awaitChange(Run run, std::chrono::milliseconds time);
    Task<> readScene(Run run);
    Task<Scene> lookAgain(Run run, Scene scene);
    Task<> recordPast(Run run, QMap<QString, LineFollower::News> news, QList<RegionPicture> now);
    Task<Scene> recognize(Run run);
    Task<LineFollower::News> recognizeRegion(Run run, CaptureRegion region);
    void giveToSpeakers(
        QMap<QString, LineFollower::News> &news, const QSet<QString> &replaced = {});
    void hideBelowLog(QMap<QString, LineFollower::News> &news);
    Task<> record(Run run, QMap<QString, LineFollower::News> news);
    Task<> recordRegion(Run run, CaptureRegion region, LineFollower::News news);
    Task<OcrObservation> saveLine(
        const CaptureRegion &region, const QString &text, CaptureMode source, bool isAgain = false);
    Task<> takeBackMenu(CaptureRegion region);
    bool hide(const QString &regionId);
    bool isBack(const QString &regionId, const QString &line) const;
    bool isUncovered(const CaptureRegion &region, LineFollower::News news) const;
    bool isReplaced(const CaptureRegion &region) const {
        return byAssistant_ || region.aiMode == GameRegionAiMode::AiFirst;
    }
    Task<> askIfWorthIt(Run run, CaptureRegion region);
    Task<> improve(Run run, OcrObservation line, QByteArray file);
    Task<bool> replace(
        Run run, OcrObservation line, RegionSnapshot asked, QByteArray file, bool automatic);
    Task<> readAllWithAssistant(Run run, QList<CaptureRegion> regions);
    Task<bool> askNow(Run run, CaptureRegion region);
    void end(const QString &code);
    Task<> close(QString runId);
    Task<> publishAfter(Task<bool> answer) { publish(co_await answer); }
    bool isSilent() const;
    void publish(bool isNews);

    GameVocabularyController &vocabulary_;
    RegionCapture capture_;
    CaptureLog &log_;
    RegionAssistant &assistant_;

    std::optional<CaptureProfile> profile_;
    LatestOnly runs_, questions_;  // requests to the language model may outlast the run
    bool running_ = false, byAssistant_ = false;
    bool awaitsScene_ = false;  // a request of the learner does
    bool isNamed_ = false;      // a speaker's name, or a short answer, was new in the last scene
    QString runId_, code_;
    CaptureMode mode_ = CaptureMode::live;
    QMap<QString, OcrObservation> latest_;  // changes region by region
    QMap<QString, OcrObservation> shown_;   // the same when all of them are read
};
