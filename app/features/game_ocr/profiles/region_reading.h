#pragma once
#include "region_assistant.h"
#include "region_capture.h"

class GameVocabularyController;

/// Reads the regions of a profile while its game is played: this device does, or the learner's
/// assistant where it was chosen.
class RegionReading : public QObject {
    Q_OBJECT
public:
    RegionReading(
        Session &session, GameProfileBridge &host, CaptureLog &log, RegionAssistant &assistant);
    ~RegionReading() override;
    /// Is about this profile from now on.
    void choose(const std::optional<CaptureProfile> &profile);

    /// Reads again and again ("live"), or all regions a single time ("once").
    void start(const QString &mode);
    void stop();
    bool isRunning() const { return running_; }
    /// Has the assistant read how these regions look now, one after another. What they said stays
    /// until there is an answer.
    void askAbout(const QList<CaptureRegion> &regions);

    /// Why nothing is read, or not as the learner chose.
    QString code() const;
    /// What the regions say, by their ids.
    const QMap<QString, OcrObservation> &results() const { return results_; }
    /// Whether it is known what a region says, if only that it is nothing.
    bool isRead(const QString &regionId) const;

signals:
    void changed();

private:
    struct Glance {
        bool isNews = false;  // a region says something else than before
        std::exception_ptr failure = {};
    };

    Task<> read(Run run);
    Task<> look(Run run);
    Task<Glance> glance(Run run, QList<CaptureRegion> regions);
    Task<bool> listen(Run run, CaptureRegion region);
    Task<bool> listenHere(Run run, CaptureRegion region);
    Task<OcrObservation> keep(
        const CaptureRegion &region, const QString &text, const QString &source);
    Task<> improve(Run run, OcrObservation line, QByteArray file);
    Task<> readFirst(
        Run run, CaptureRegion region, OcrObservation line, RegionSnapshot asked, bool byItself);
    Task<> readWithAssistant(Run run, QList<CaptureRegion> regions);
    void end(const QString &code);
    Task<> close(QString runId);
    void publish();

    GameVocabularyController &vocabulary_;
    RegionCapture capture_;
    CaptureLog &log_;
    RegionAssistant &assistant_;

    std::optional<CaptureProfile> profile_;
    LatestOnly runs_, questions_;  // an answer may come when the reading has ended
    bool running_ = false, byAssistant_ = false;
    QString runId_, mode_, code_;
    QMap<QString, OcrObservation> results_;
};
