#pragma once
#include "capture_log.h"
#include "region_capture.h"

/// A recording of a profile, from its start to its stop.
struct RegionRun {
    CaptureProfile profile = {};
    QString id = {};
    CaptureMode mode = CaptureMode::live;
    bool isByAssistant = false;  // the language model reads all regions

    /// Whether the text of the language model replaces that of this device.
    bool isReplaced(const CaptureRegion &region) const {
        return isByAssistant || region.aiMode == GameRegionAiMode::AiFirst;
    }
};

/// The lines of the regions: decides what of the recognized texts is another line, whose it is, and
/// what was only a menu above it, and records that.
class RegionLines : public QObject {
public:
    using News = QMap<QString, LineFollower::News>;  // by region ID
    RegionLines(const RegionRun &run, RegionCapture &capture, CaptureLog &log)
        : run_(run), capture_(capture), log_(log) {}
    void clear();

    /// Records what is new in the regions, where some texts may have been `replaced` since. Returns
    /// the news, also of lines that only their speaker tells from those before.
    Task<News> record(Run run, News news, QSet<QString> replaced = {});
    Task<OcrObservation> save(
        const CaptureRegion &region, const QString &text, CaptureMode source, bool isAgain = false);
    /// The region shows no text. Returns whether it did.
    bool hide(const QString &regionId);
    /// Whether a hidden line is visible again, and nothing was said meanwhile. Players hide the
    /// text to see the picture behind it.
    bool isBack(const QString &regionId, const QString &line) const;
    /// The text of all regions, or nothing while the game shows none.
    QString scene() const;

    QMap<QString, OcrObservation> latest;  // by region ID; changes region by region
    QMap<QString, OcrObservation> shown;   // the same when all of them are read

private:
    void giveToSpeakers(News &news, const QSet<QString> &replaced);
    void hideBelowLog(News &news);
    Task<> recordRegion(Run run, CaptureRegion region, LineFollower::News news);
    Task<> takeBackMenu(CaptureRegion region);
    bool completesLast(const QString &regionId, const QString &line) const;
    bool isUncovered(const CaptureRegion &region, LineFollower::News news) const;
    bool isSilent() const;

    const RegionRun &run_;
    RegionCapture &capture_;
    CaptureLog &log_;
};
