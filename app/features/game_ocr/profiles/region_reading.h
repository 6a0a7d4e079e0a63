#pragma once
#include "capture_log.h"
#include "domain/game_ocr/text_news.h"
#include "game_profile_bridge.h"
#include "picture_news.h"
#include "region_assistant.h"
#include <QCache>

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
    void askAbout(const QList<CaptureRegion> &regions) {
        readWithAssistant(questions_.running(), regions).start();
    }

    /// Why nothing is read, or not as the learner chose.
    QString code() const;
    /// What the regions say, by their ids.
    const QMap<QString, OcrObservation> &results() const { return results_; }
    /// Whether it is known what a region says, if only that it is nothing.
    bool isRead(const QString &regionId) const;

signals:
    void changed();

private:
    struct Region {
        QString key;  // of its pixels, as they were seen last
        QByteArray file;
        QImage picture;
        bool isAnswered = false;      // the assistant has told what it says
        int silence = 0;              // looks since the assistant told something last
        std::optional<QString> text;  // that this device has read in them
        TextNews news;
        PictureNews pictures;
    };

    struct Glance {
        bool isNews = false;  // a region says something else than before
        std::exception_ptr failure = {};
    };

    Task<> read(Run run);
    Task<> look(Run run);
    Task<Glance> glance(Run run, QList<CaptureRegion> regions);
    Task<QList<GameProfileFrame>> capture(Run run, QList<CaptureRegion> regions);
    Task<> see(Run run, GameProfileFrame frame);
    Task<bool> listen(Run run, CaptureRegion region);
    Task<bool> listenHere(Run run, CaptureRegion region);
    Task<QString> textIn(QString regionId, QString key, QByteArray file);
    Task<OcrObservation> keep(
        const CaptureRegion &region, const QString &text, const QString &source);
    Task<> improve(Run run, OcrObservation line, QByteArray file);
    Task<> readFirst(
        Run run, CaptureRegion region, OcrObservation line, Region asked, bool byItself);
    Task<> readWithAssistant(Run run, QList<CaptureRegion> regions);
    void end(const QString &code);
    Task<> close(QString runId);
    void publish();

    GameVocabularyController &vocabulary_;
    GameProfileBridge &host_;
    CaptureLog &log_;
    RegionAssistant &assistant_;

    std::optional<CaptureProfile> profile_;
    Latest runs_, questions_;  // an answer may come when the reading has ended
    Latest preferences_;       // of the learner, which no earlier question may undo
    bool running_ = false, byAssistant_ = false;
    QString runId_, mode_, targetId_, code_;
    std::map<QString, Region> regions_;
    QMap<QString, OcrObservation> results_;
    QCache<QString, QString> texts_{64};  // a sign that blinks makes two pictures in turn
};
