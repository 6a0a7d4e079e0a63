#pragma once
#include "capture_log.h"
#include "domain/game_ocr/line_follower.h"
#include "domain/game_ocr/picture_change_detector.h"
#include "game_profile_bridge.h"
#include <QCache>

/// What a region shows at a moment.
struct RegionPicture {
    QString id;
    QString key;      // hash of the pixels
    QByteArray file;  // empty if nothing has changed
    QImage picture;
    DateTime at;
    LineFollower::Time time;
};

/// The current image of a region and its results.
struct RegionSnapshot {
    QString key;  // hash of the pixels
    QByteArray file;
    QImage picture;
    LineFollower::Time time;         // when it was captured
    DateTime at;                     // when its text was first seen
    bool isAnswered = false;         // the language model has returned a result
    bool isEdited = false;           // the learner has edited or selected the text
    std::optional<SeenText> text;    // recognized locally
    QString heard;                   // its last text that was new
    OcrObservation line;             // the last one, perhaps by the language model
    QList<OcrObservation> covering;  // what was read above an earlier one, as in a menu
    QString improved;                // ID of the line that the language model is reading
    QString hiddenAfter;             // ID of the last line of all regions before it was hidden
    LineFollower lines;
    PictureChangeDetector pictures;

    /// Whether its text must be read again at once, since it may be a line that is soon gone.
    bool isUnconfirmed() const { return !isAnswered && lines.isUnconfirmed(); }
};

/// Captures the regions of a game and recognizes them locally.
class RegionCapture : public QObject {
public:
    explicit RegionCapture(GameProfileBridge &host) : host_(host) {}
    RegionSnapshot &of(const QString &regionId) { return regions_[regionId]; }
    const RegionSnapshot *find(const QString &regionId) const {
        const auto region = regions_.find(regionId);
        return region == regions_.end() ? nullptr : &region->second;
    }
    void forget();
    /// Marks whether the learner has edited the text of the current images.
    void setEdited(bool mended) {
        for (auto &[id, region] : regions_) region.isEdited = mended;
    }
    /// Searches for the window again, since the game may have been restarted.
    void forgetWindow() { window_ = {}; }
    /// Loads the recognition.
    Task<> prepare() { return host_.prepare(); }
    /// Captures the regions.
    Task<QList<RegionPicture>> look(
        Run run, GameProfileTarget target, QList<CaptureRegion> regions);
    /// Whether the game can't be seen, since it is minimized for example.
    bool isInterrupted() const { return isInterrupted_; }
    /// Whether a page is scrolling smoothly.
    bool isGliding() const {
        return std::ranges::any_of(
            regions_, [](const auto &region) { return region.second.lines.isGliding(); });
    }
    /// Makes these images the current ones.
    void take(const QList<RegionPicture> &pictures);
    /// Whether a text must be seen again to count.
    bool isUnconfirmed() const {
        return std::ranges::any_of(
            regions_, [](const auto &region) { return region.second.isUnconfirmed(); });
    }
    /// Follows the texts without recognizing them. Returns whether the last one of each region
    /// still stands there. Otherwise another one has replaced it.
    bool stands(const QList<RegionPicture> &pictures);
    /// The regions whose text has made way for another one.
    QSet<QString> replacedIn(const QList<RegionPicture> &pictures);
    /// Whether something new stands still in a region that had no text, or only the first 「,
    /// unlike moving scenery.
    bool hasAppeared(const QList<RegionPicture> &before, const QList<RegionPicture> &now) const;
    /// Recognizes the last image of a region.
    Task<SeenText> textIn(QString regionId);

private:
    GameProfileBridge &host_;
    TargetFollower window_;
    bool isInterrupted_ = false;
    std::map<QString, RegionSnapshot> regions_;
    QCache<QString, SeenText> texts_{64};  // a blinking icon alternates between two images
};
